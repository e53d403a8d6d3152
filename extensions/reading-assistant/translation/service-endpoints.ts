/** Every address of a translation or detection service. */
import { REPOSITORY_URL } from '../core/project-addresses.ts';

/** Where each built-in service translates; "{model}" stands for the chosen model. */
export const TRANSLATION_ADDRESSES = {
  google_translate: 'https://translate-pa.googleapis.com/v1/translateHtml',
  /** More query parameters follow. */
  bing_translator:
    'https://api-edge.cognitive.microsofttranslator.com/translate?api-version=3.0&includeSentenceLength=true',
  openai: 'https://api.openai.com/v1/chat/completions',
  siliconflow: 'https://api.siliconflow.cn/v1/chat/completions',
  anthropic: 'https://api.anthropic.com/v1/messages',
  zhipu_ai: 'https://open.bigmodel.cn/api/paas/v4/chat/completions',
  deepseek_ai: 'https://api.deepseek.com/chat/completions',
  google_ai: 'https://generativelanguage.googleapis.com/v1beta/models/{model}:generateContent',
  groq_ai: 'https://api.groq.com/openai/v1/chat/completions',
  together_ai: 'https://api.together.ai/v1/chat/completions',
  cerebras_ai: 'https://api.cerebras.ai/v1/chat/completions',
  modelscope_ai: 'https://api-inference.modelscope.cn/v1/chat/completions',
};

export type BuiltInServiceId = keyof typeof TRANSLATION_ADDRESSES;

/** Tells where each service hands out its keys. */
export const API_KEY_GUIDE_ADDRESS = `${REPOSITORY_URL}#api-key`;

/** Google's public page script, which carries the web key. */
export const GOOGLE_KEY_SCRIPT_ADDRESS =
  'https://translate.googleapis.com/_/translate_http/_/js/k=translate_http.tr.en_US.YusFYy3P_ro.O/am=AAg/d=1/exm=el_conf/ed=1/rs=AN8SPfq1Hb8iJRleQqQc8zhdzXmF9E56eQ/m=el_main';

/** Hands out Microsoft's short-lived access token, for translation and detection. */
export const MICROSOFT_TOKEN_ADDRESS = 'https://edge.microsoft.com/translate/auth';

export const DETECTION_ADDRESSES = {
  microsoft: 'https://api-edge.cognitive.microsofttranslator.com/detect?api-version=3.0',
  /** The URI-encoded text follows. */
  google: 'https://translate.googleapis.com/translate_a/single?client=gtx&sl=auto&tl=zh-CN&dt=t&q=',
  baidu: 'https://fanyi.baidu.com/langdetect',
  tencent: 'https://transmart.qq.com/api/imt',
};

/** Tencent's detection asks for a browser's id: a UUID and the milliseconds when it was made. */
export const TENCENT_CLIENT_ID = '3a7e09c1-5b2f-4e8d-9c61-7f0ab2e4d853-1592837465021';
