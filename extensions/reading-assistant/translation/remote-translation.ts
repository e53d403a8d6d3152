/*
 * Sends one batch of units to the service in force and gives back its reply, either a list of
 * texts from machine translation or the raw answer of a language model. The settings are read once
 * at the start, so every retry uses the same service and languages. Each try passes the token
 * gate, unless it is exempt, and then goes to the service's own client. Failures travel back
 * through `RetryManager`, which tells the gate about them before it waits.
 */
import { ApiClientFactory } from './clients/factory.ts';
import { _handleGoogleRequest } from './google-translate.ts';
import { getTargetLanguage } from './languages.ts';
import { _handleBingRequest } from './microsoft-translator.ts';
import { getInnerMarkup } from './markup-sanitizer.ts';
import { PromptBuilder } from './prompt-builder.ts';
import { cancellableSleep, RetryManager } from './retry.ts';
import { CONFIG, getProviderById, getValidEngineName } from './services.ts';
import { ResourceManager } from './token-bucket.ts';
import { throwIfCancelled, TranslationError } from './translation-error.ts';
import type {
  CancellationCheck,
  MachineTranslationReply,
  ServiceReply,
  TranslatedSnippets,
  TranslateOptions,
} from './types.ts';

interface ServiceRequest {
  /** Copies whose glossary terms are placeholders. */
  units: Element[];
  fromLang: string;
  toLang: string;
  traceId: string;
}

/** Has the chosen service translate a batch, within its limits and with retries. */
export async function requestRemoteTranslation(
  units: Element[],
  { isCancelled, knownFromLang, reqId = 'Unknown', skipRateLimit = false }: TranslateOptions = {},
): Promise<ServiceReply> {
  throwIfCancelled(isCancelled);
  const service = getValidEngineName();
  const request: ServiceRequest = {
    units,
    fromLang: knownFromLang || 'auto',
    toLang: getTargetLanguage(),
    traceId: reqId,
  };
  const gate = new ResourceManager(service);
  const attemptOnce = async (attempt: number) => {
    // The exemption holds while `attempt` is 0. A failure that is blamed on an API key does not
    // raise `attempt`, so the try with the next key is exempt as well, while an ordinary failure
    // sends the next try through the gate.
    if (attempt > 0 || !skipRateLimit) await waitForToken(gate, isCancelled);
    return send(service, request);
  };
  return RetryManager.execute(attemptOnce, {
    isCancelled,
    onRetryFailure: (failure) => gate.reportError(failure),
    engineName: service,
    reqId,
  });
}

async function waitForToken(gate: ResourceManager, isCancelled?: CancellationCheck): Promise<void> {
  // Waiting does not reserve a token, so the gate is asked again after each wait. The random 0 to
  // 50 ms keep batches that wait together from all asking at the same moment.
  for (;;) {
    throwIfCancelled(isCancelled);
    const { success, waitTime } = await gate.acquireToken();
    if (success) return;
    await cancellableSleep(waitTime + Math.random() * 50, isCancelled);
  }
}

async function send(service: string, request: ServiceRequest): Promise<ServiceReply> {
  const { units, fromLang, toLang, traceId } = request;
  const { google_translate: google, bing_translator: microsoft } = CONFIG.TRANS_ENGINES;
  switch (service) {
    case 'google_translate': {
      const reply = await _handleGoogleRequest(google, units, fromLang, toLang, traceId);
      const snippets = reply.snippets.map((snippet, index) => {
        const unit = units[index];
        // A snippet without a unit stays in the list, so that its length still shows
        // `readTranslations` a mismatch.
        return unit ? getInnerMarkup(snippet, unit) : snippet;
      });
      return toReply({ ...reply, snippets });
    }
    case 'bing_translator':
      return toReply(await _handleBingRequest(microsoft, units, fromLang, toLang, traceId));
    default: {
      const provider = getProviderById(service);
      // Reached, for example, when the chosen service of the user's own has been deleted, since
      // `getValidEngineName` accepts any id with the custom prefix. The type `fatal_error` stops
      // the retries.
      if (!provider) {
        const message = `未能找到服务 "${service}" 的配置信息。`;
        throw new TranslationError(message, { type: 'fatal_error' });
      }
      const payload = PromptBuilder.build(units, fromLang, toLang, service);
      return ApiClientFactory.create(provider).translate(payload, traceId);
    }
  }
}

function toReply({ snippets, durationMs }: TranslatedSnippets): MachineTranslationReply {
  return { contentArray: snippets, reasoning: '', meta: { durationMs } };
}
