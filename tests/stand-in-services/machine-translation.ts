// The two machine-translation services and the places where they hand out their credentials.
import type { Reply, StandInRequest } from '../../tools/stand-in-server.ts';
import type { Failure } from './failures.ts';
import { translate } from './pseudo-translation.ts';

const googleKey = 'AIzaSyStandInForTheKeyOfThePublicPage00';
const statuses: Partial<Record<Failure, number>> = {
  'wrong-key': 401,
  'rate-limit': 429,
  'overload': 503,
  'refusal': 400,
};

/** The public page's script, of which only the part around the key matters. */
export const googleKeyScript: Reply = {
  type: 'text/javascript',
  body: `(function(){var a={"Content-Type":"application/json+protobuf","X-Goog-API-Key":"${googleKey}"}})()`,
};

export function readGoogleTexts({ body }: StandInRequest): string[] {
  return JSON.parse(body)[0][0];
}

export function answerGoogle(request: StandInRequest, failure: Failure | undefined): Reply {
  const hasKey = request.headers['x-goog-api-key'] === googleKey;
  const status = hasKey ? failure && statuses[failure] : 403;
  if (status) return toReply(status, [status, 'The caller does not have permission']);
  const texts = readGoogleTexts(request).map((html) => translate(html, 'Google', failure));
  return toReply(200, [texts, texts.map(() => 'en')], failure);
}

export function createMicrosoftToken(): Reply {
  const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url');
  const exp = Math.floor(Date.now() / 1000) + 600;
  return { type: 'text/plain', body: `${encode({ alg: 'HS256' })}.${encode({ exp })}.c2lnbg` };
}

export function readMicrosoftTexts({ body }: StandInRequest): string[] {
  return JSON.parse(body).map(({ text }: { text: string }) => text);
}

export function answerMicrosoft(request: StandInRequest, failure: Failure | undefined): Reply {
  const { searchParams } = request.url;
  const hasToken = /^Bearer [\w-]+\.[\w-]+\.[\w-]+$/.test(request.headers.authorization ?? '');
  const isComplete = searchParams.get('api-version') === '3.0' && searchParams.has('to');
  const refused = !hasToken ? 401 : isComplete ? undefined : 400;
  const status = refused ?? (failure && statuses[failure]);
  if (status) {
    return toReply(status, { error: { code: status * 1000, message: 'The request was refused.' } });
  }
  // Without this parameter markup counts as text, and its tags would be translated.
  const isMarkup = searchParams.get('textType') === 'html';
  const translations = readMicrosoftTexts(request).map((text) => ({
    detectedLanguage: { language: 'en', score: 1 },
    translations: [
      {
        text: isMarkup ? translate(text, 'Microsoft', failure) : text.replace(/<[^>]*>/g, ' '),
        to: searchParams.get('to'),
      },
    ],
  }));
  return toReply(200, translations, failure);
}

function toReply(status: number, content: unknown, failure?: Failure): Reply {
  const body = JSON.stringify(content);
  return {
    status,
    type: 'application/json',
    body: failure === 'cut-off-json' ? body.slice(0, -20) : body,
  };
}
