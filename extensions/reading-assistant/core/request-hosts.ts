/**
 * The hosts that requests reach without the reader's doing; the extension's manifest names the same. Any
 * other belongs to a service of the reader's own.
 */
export const REQUEST_HOSTS = [
  'github.com',
  'raw.githubusercontent.com',
  'cdn.jsdelivr.net',
  'translate.googleapis.com',
  'translate-pa.googleapis.com',
  'edge.microsoft.com',
  'api-edge.cognitive.microsofttranslator.com',
  'api.openai.com',
  'api.anthropic.com',
  'generativelanguage.googleapis.com',
  'api.deepseek.com',
  'open.bigmodel.cn',
  'api.siliconflow.cn',
  'api.groq.com',
  'api.together.ai',
  'api.cerebras.ai',
  'api-inference.modelscope.cn',
  'fanyi.baidu.com',
  'transmart.qq.com',
];
