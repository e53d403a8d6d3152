/**
 * Translation services for tests and for `npm start`. Each speaks its maker's protocol and puts its
 * name before what it "translates". Any of them can be told to fail.
 */
import { Readable } from 'node:stream';
import type { Answer, Reply, StandInRequest } from '../../tools/stand-in-server.ts';
import { type Failure, failures } from './failures.ts';
import { languageModels, readBatch, replyAsLanguageModel } from './language-models.ts';
import {
  answerGoogle,
  answerMicrosoft,
  createMicrosoftToken,
  googleKeyScript,
  readGoogleTexts,
  readMicrosoftTexts,
} from './machine-translation.ts';

export type { Failure } from './failures.ts';

export interface ServiceRequest {
  /** The service's name as it stands before its translations. */
  service: string;
  /** Empty when none was sent. */
  key: string;
  texts: string[];
}

export type ChooseFailure = (request: ServiceRequest) => Failure | undefined;

/** The page on which one chooses by hand how the services fail. */
export const switchPage = 'https://translation-services.example/';

const slowAnswerMs = 5000;

/** A reader's own service lies outside the extension's permissions, so it has to let browsers in. */
const openToAllOrigins = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'authorization, content-type',
};

/** Leads to a port that nobody listens at. */
const brokenConnection: Reply = {
  status: 307,
  headers: { ...openToAllOrigins, location: 'https://unreachable.example:9/' },
};

type SetAnswer = (address: string, answer: Answer) => void;

/** Sets the services' answers. Left to themselves they fail as was last chosen on `switchPage`. */
export function addTranslationServices(answer: SetAnswer, chooseFailure?: ChooseFailure): void {
  const choose = chooseFailure ?? addSwitchPage(answer);
  const serve = (
    address: string,
    describe: (request: StandInRequest) => ServiceRequest,
    reply: (request: StandInRequest, failure: Failure | undefined) => Reply,
  ) =>
    answer(address, (request) => {
      if (request.method === 'OPTIONS') return { status: 204, headers: openToAllOrigins };
      const failure = choose(describe(request));
      if (failure === 'no-network') return brokenConnection;
      if (failure === 'no-answer') return { body: new Readable({ read() {} }) };
      const delay = failure === 'slow-answer' ? slowAnswerMs : undefined;
      return { headers: openToAllOrigins, ...reply(request, failure), delay };
    });

  answer(
    'translate.googleapis.com/_/translate_http/_/js/k=translate_http.tr.en_US.YusFYy3P_ro.O/am=AAg/d=1/exm=el_conf/ed=1/rs=AN8SPfq1Hb8iJRleQqQc8zhdzXmF9E56eQ/m=el_main',
    googleKeyScript,
  );
  serve(
    'translate-pa.googleapis.com/v1/translateHtml',
    (request) => ({ service: 'Google', key: '', texts: readGoogleTexts(request) }),
    answerGoogle,
  );
  answer('edge.microsoft.com/translate/auth', createMicrosoftToken);
  serve(
    'api-edge.cognitive.microsofttranslator.com/translate',
    (request) => ({ service: 'Microsoft', key: '', texts: readMicrosoftTexts(request) }),
    answerMicrosoft,
  );
  for (const model of languageModels) {
    const describe = (request: StandInRequest) => ({
      service: model.name,
      key: model.protocol.getKey(request),
      texts: readBatch(model.protocol.getPrompt(request) ?? '[]').map(({ text }) => text),
    });
    for (const address of model.addresses) {
      serve(address, describe, (request, failure) => replyAsLanguageModel(model, request, failure));
    }
  }
}

function addSwitchPage(answer: SetAnswer): ChooseFailure {
  let chosen: Failure | undefined;
  answer(switchPage, ({ url }) => {
    chosen = failures.find((failure) => url.search === `?${failure}`);
    const links = failures.map((failure) => `<li><a href="?${failure}">${failure}</a>`);
    return {
      body: `<!doctype html><title>Translation services</title><h1>Now: ${chosen ?? 'well'}</h1>
        <ul><li><a href="/">well</a>${links.join('')}</ul>`,
    };
  });
  return () => chosen;
}
