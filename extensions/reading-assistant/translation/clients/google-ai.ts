/*
 * Translates through Google's generateContent interface. The base client drives it: it fetches the
 * key first, then asks for the address, headers and body, and later passes in the parsed reply.
 * The key goes into the address, so the address can only be built once the key is set. Errors are
 * worded from this service's own table.
 */
import { getNestedProperty } from '../../core/nested-property.ts';
import { TranslationError } from '../translation-error.ts';
import type { PromptPayload } from '../types.ts';
import { BaseApiClient, type ParsedReply } from './base.ts';
import { GOOGLE_AI_ERRORS } from './error-tables.ts';
import { readList, readNumber, readText } from './reply-fields.ts';
import { getThinkingBudget } from './thinking-budget.ts';

/**
 * Finish reasons that mean the text was turned down. The base client turns them into a
 * content_error, even if some text came along.
 */
const REFUSALS = ['PROHIBITED_CONTENT', 'BLOCKLIST', 'RECITATION', 'SPII'];

export class GoogleAIClient extends BaseApiClient {
  protected override readonly errorTable = GOOGLE_AI_ERRORS;

  /** Model and key are part of the address. */
  protected override _buildAddress(): string {
    const { name, selectedModel: model } = this.provider;
    if (!model) {
      throw new TranslationError(`服务 "${name}" 未选择任何模型。`, { type: 'fatal_error' });
    }
    const address = super._buildAddress().replace('{model}', () => encodeURIComponent(model));
    return this.usedApiKey ? `${address}?key=${encodeURIComponent(this.usedApiKey)}` : address;
  }

  protected override _buildHeaders(): Record<string, string> {
    return { 'Content-Type': 'application/json' };
  }

  protected override _buildBody(payload: PromptPayload): object {
    const { systemPrompt, userPrompt, temperature, reasoningEffort } = payload;
    // Without a budget thinkingConfig is undefined, and JSON.stringify leaves it out.
    const thinkingBudget = getThinkingBudget(reasoningEffort);
    return {
      systemInstruction: { role: 'user', parts: [{ text: systemPrompt }] },
      contents: [{ role: 'user', parts: [{ text: userPrompt }] }],
      generationConfig: {
        temperature,
        candidateCount: 1,
        thinkingConfig: thinkingBudget ? { includeThoughts: true, thinkingBudget } : undefined,
      },
    };
  }

  protected override _parseResponse(reply: unknown): ParsedReply {
    const finishReason = readText(reply, 'candidates[0].finishReason');
    // Thrown while parsing, so the base client puts its "解析响应失败" prefix before the message and
    // keeps the type content_error.
    if (finishReason === 'SAFETY') {
      throw new TranslationError('内容触发了 Google Gemini 的安全策略 (SAFETY) 被拦截。', {
        type: 'content_error',
      });
    }
    const parts = readList(reply, 'candidates[0].content.parts');
    const isThought = (part: unknown) => !!getNestedProperty(part, 'thought');
    const join = (some: unknown[]) => some.map((part) => readText(part, 'text')).join('');
    // With several parts that are all thoughts this stays empty, and the base client reports that
    // no valid text came back.
    const answer = join(parts.filter((part) => !isThought(part)));
    return {
      // Now and then the whole answer arrives marked as a thought.
      content: answer || (parts.length === 1 ? join(parts) : ''),
      refusal:
        readText(reply, 'promptFeedback.blockReason') ||
        (REFUSALS.includes(finishReason) ? finishReason : ''),
      reasoning: join(parts.filter(isThought)),
      promptTokens: readNumber(reply, 'usageMetadata.promptTokenCount'),
      completionTokens: readNumber(reply, 'usageMetadata.candidatesTokenCount'),
    };
  }
}
