/** The services that speak OpenAI's chat-completion protocol. They differ in their error replies. */
import type { PromptPayload } from '../types.ts';
import { BaseApiClient, type ParsedReply } from './base.ts';
import {
  CEREBRAS_ERRORS,
  DEEPSEEK_ERRORS,
  GROQ_ERRORS,
  OPENAI_ERRORS,
  SILICONFLOW_ERRORS,
  TOGETHER_ERRORS,
  ZHIPU_ERRORS,
} from './error-tables.ts';
import { readNumber, readText } from './reply-fields.ts';

/** These models refuse a temperature. */
const FIXED_TEMPERATURE_MODELS = /^o[13]/;

/**
 * Subclasses change nothing but the error table; address, headers, body and parsing are shared, so
 * a change here affects all of them.
 */
export class OpenAICompatibleClient extends BaseApiClient {
  /**
   * Set only after the base constructor has run, so that constructor must not read it. It is first
   * needed when a reply has failed.
   */
  protected override readonly errorTable = OPENAI_ERRORS;

  /** Services often name their base address only, such as "https://host/v1", and readers enter that. */
  protected override _buildAddress(): string {
    return super._buildAddress().replace(/(?<=\/v\d+\w*)\/?$/, '/chat/completions');
  }

  protected override _buildHeaders(): Record<string, string> {
    // An empty key makes this an empty string, and spreading that adds no header.
    const authorization = this.usedApiKey && { Authorization: `Bearer ${this.usedApiKey}` };
    return { 'Content-Type': 'application/json', ...authorization };
  }

  protected override _buildBody(payload: PromptPayload): object {
    const { systemPrompt, userPrompt, temperature, reasoningEffort } = payload;
    // JSON.stringify drops undefined but would write null, so a service without a model gets no
    // model field.
    const model = this.provider.selectedModel ?? undefined;
    const isDefault = reasoningEffort === 'default';
    // An explicit effort excludes the temperature for every model, not just those matched by the
    // pattern.
    const takesTemperature = isDefault && !FIXED_TEMPERATURE_MODELS.test(model ?? '');
    return {
      model,
      messages: [
        { role: 'system', content: systemPrompt },
        { role: 'user', content: userPrompt },
      ],
      stream: false,
      temperature: takesTemperature ? temperature : undefined,
      reasoning_effort: isDefault ? undefined : reasoningEffort,
    };
  }

  protected override _parseResponse(reply: unknown): ParsedReply {
    // A filtered answer may still hold part of a text. Reporting a refusal makes the base client
    // reject it instead of passing on a truncated translation.
    const isFiltered = readText(reply, 'choices[0].finish_reason') === 'content_filter';
    return {
      content: readText(reply, 'choices[0].message.content'),
      refusal:
        readText(reply, 'choices[0].message.refusal') || (isFiltered ? 'content_filter' : ''),
      reasoning: readText(reply, 'choices[0].message.reasoning_content'),
      promptTokens: readNumber(reply, 'usage.prompt_tokens'),
      completionTokens: readNumber(reply, 'usage.completion_tokens'),
    };
  }
}

export class ZhipuClient extends OpenAICompatibleClient {
  protected override readonly errorTable = ZHIPU_ERRORS;
}

export class DeepseekClient extends OpenAICompatibleClient {
  protected override readonly errorTable = DEEPSEEK_ERRORS;
}

export class SiliconFlowClient extends OpenAICompatibleClient {
  protected override readonly errorTable = SILICONFLOW_ERRORS;
}

export class GroqClient extends OpenAICompatibleClient {
  protected override readonly errorTable = GROQ_ERRORS;
}

export class CerebrasClient extends OpenAICompatibleClient {
  protected override readonly errorTable = CEREBRAS_ERRORS;
}

/**
 * The factory uses this class for ModelScope as well.
 */
export class TogetherClient extends OpenAICompatibleClient {
  protected override readonly errorTable = TOGETHER_ERRORS;
}
