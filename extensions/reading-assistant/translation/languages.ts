import { generalSettings } from '../core/general-settings.ts';

/** Code, native name and English name of every language, in the order of the settings lists. */
const LANGUAGES = [
  ['zh-CN', '简体中文', 'Simplified Chinese'],
  ['zh-TW', '繁體中文', 'Traditional Chinese'],
  ['ar', 'العربية', 'Arabic'],
  ['bg', 'Български', 'Bulgarian'],
  ['bn', 'বাংলা', 'Bengali'],
  ['ca', 'Català', 'Catalan'],
  ['cs', 'Čeština', 'Czech'],
  ['da', 'Dansk', 'Danish'],
  ['de', 'Deutsch', 'German'],
  ['el', 'Ελληνικά', 'Greek'],
  ['en', 'English', 'English'],
  ['es', 'Español', 'Spanish'],
  ['et', 'Eesti', 'Estonian'],
  ['fa', 'فارسی', 'Persian'],
  ['fi', 'Suomi', 'Finnish'],
  ['fr', 'Français', 'French'],
  ['gu', 'ગુજરાતી', 'Gujarati'],
  ['he', 'עברית', 'Hebrew'],
  ['hi', 'हिन्दी', 'Hindi'],
  ['hr', 'Hrvatski', 'Croatian'],
  ['hu', 'Magyar', 'Hungarian'],
  ['id', 'Indonesia', 'Indonesian'],
  ['is', 'Íslenska', 'Icelandic'],
  ['it', 'Italiano', 'Italian'],
  ['ja', '日本語', 'Japanese'],
  ['kn', 'ಕನ್ನಡ', 'Kannada'],
  ['ko', '한국어', 'Korean'],
  ['lt', 'Lietuvių', 'Lithuanian'],
  ['lv', 'Latviešu', 'Latvian'],
  ['ml', 'മലയാളം', 'Malayalam'],
  ['mr', 'मराठी', 'Marathi'],
  ['ms', 'Melayu', 'Malay'],
  ['mt', 'Malti', 'Maltese'],
  ['nl', 'Nederlands', 'Dutch'],
  ['no', 'Norsk', 'Norwegian'],
  ['pa', 'ਪੰਜਾਬੀ', 'Punjabi'],
  ['pl', 'Polski', 'Polish'],
  ['pt', 'Português', 'Portuguese'],
  ['ro', 'Română', 'Romanian'],
  ['ru', 'Русский', 'Russian'],
  ['sk', 'Slovenčina', 'Slovak'],
  ['sl', 'Slovenščina', 'Slovenian'],
  ['sv', 'Svenska', 'Swedish'],
  ['sw', 'Kiswahili', 'Swahili'],
  ['ta', 'தமிழ்', 'Tamil'],
  ['te', 'తెలుగు', 'Telugu'],
  ['th', 'ไทย', 'Thai'],
  ['tr', 'Türkçe', 'Turkish'],
  ['uk', 'Українська', 'Ukrainian'],
  ['ur', 'اردو', 'Urdu'],
  ['vi', 'Tiếng Việt', 'Vietnamese'],
  ['zu', 'isiZulu', 'Zulu'],
] as const;

/** The choices of source and target language: code and native name. */
export const ALL_LANG_OPTIONS: [code: string, label: string][] = LANGUAGES.map(([code, label]) => [
  code,
  label,
]);

/** What prompts call each language. */
const LANG_CODE_TO_NAME: Record<string, string> = {
  auto: 'the original language',
  ...Object.fromEntries(
    LANGUAGES.map(([code, label, name]) => [code, label === name ? name : `${name} (${label})`]),
  ),
};

/** A code without a name stands for itself. */
export function getLanguageName(code: string): string {
  return LANG_CODE_TO_NAME[code] ?? code;
}

/** The one that readers have texts translated into. */
export function getTargetLanguage(): string {
  return generalSettings.targetLanguage.read();
}
