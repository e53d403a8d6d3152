import type { PromptPayload } from '../types.ts';
import { BaseApiClient, type ParsedReply } from './base.ts';
import { ANTHROPIC_ERRORS } from './error-tables.ts';
import { readList, readNumber, readText } from './reply-fields.ts';
import { getThinkingBudget } from './thinking-budget.ts';

/** Thinking comes on top. */
const ANSWER_TOKENS = 4096;

export class AnthropicClient extends BaseApiClient {
  protected override readonly errorTable = ANTHROPIC_ERRORS;

  protected override _buildHeaders(): Record<string, string> {
    return {
      'Content-Type': 'application/json',
      'anthropic-version': '2023-06-01',
      ...(this.usedApiKey && { 'x-api-key': this.usedApiKey }),
    };
  }

  protected override _buildBody(payload: PromptPayload): object {
    const budget = getThinkingBudget(payload.reasoningEffort);
    return {
      model: this.provider.selectedModel ?? undefined,
      system: payload.systemPrompt,
      messages: [{ role: 'user', content: payload.userPrompt }],
      temperature: budget ? undefined : payload.temperature,
      thinking: budget ? { type: 'enabled', budget_tokens: budget } : undefined,
      max_tokens: ANSWER_TOKENS + (budget ?? 0),
    };
  }

  protected override _parseResponse(reply: unknown): ParsedReply {
    const blocks = readList(reply, 'content');
    const join = (type: string) =>
      blocks
        .filter((block) => readText(block, 'type') === type)
        .map((block) => readText(block, type))
        .join('');
    return {
      content: join('text'),
      refusal: readText(reply, 'stop_reason') === 'refusal' ? 'refusal' : '',
      reasoning: join('thinking'),
      promptTokens: readNumber(reply, 'usage.input_tokens'),
      completionTokens: readNumber(reply, 'usage.output_tokens'),
    };
  }
}
