/*
 * Supplies the model answer that the prompt shows for each target language. The table pairs a
 * tagged sentence with a sentence about a name, and once, when the module loads, each pair is
 * turned into a reply of three items. Their ids 0, 1 and 2 have to match the example input in the
 * directives, where item 1 is "---" and so comes back unchanged in every language. The "default"
 * entry is in English; `generatePromptExample` falls back on it for a code without an entry, such
 * as "en", so it has to stay.
 */
import { PlaceholderConfig } from './placeholder-format.ts';

/**
 * Has the value "ytr_12345", built from the prefix and the first five digits of a fixed run. The
 * instruction text and the example input use the same string, so the model sees one placeholder
 * kept from input to output; a literal in the table would drift apart from them if the format
 * changed. It must be declared before the table, whose template strings read it as the module
 * loads. A new language needs an `<em>` pair in its first sentence, this name in the second, and
 * the same closing mark on both, or the prompt builder's test fails if the language is offered as
 * a target.
 */
const NAME = PlaceholderConfig.exampleString;

/**
 * What a language model should answer to the example input of the prompt, for each target language:
 * the first sentence keeps its tags, the name sentence its placeholder.
 */
const EXAMPLE_SENTENCES: Record<string, [first: string, name: string]> = {
  'zh-CN': ['这是<em>第一个</em>句子。', `她的名字是 ${NAME}。`],
  'zh-TW': ['這是<em>第一個</em>句子。', `她的名字是 ${NAME}。`],
  'ar': ['هذه هي الجملة <em>الأولى</em>.', `اسمها ${NAME}.`],
  'bg': ['Това е <em>първото</em> изречение.', `Името ѝ е ${NAME}.`],
  'bn': ['এটি <em>প্রথম</em> বাক্য।', `তার নাম ${NAME}।`],
  'ca': ['Aquesta és la <em>primera</em> frase.', `El seu nom és ${NAME}.`],
  'cs': ['Toto je <em>první</em> věta.', `Jmenuje se ${NAME}.`],
  'da': ['Dette er den <em>første</em> sætning.', `Hendes navn er ${NAME}.`],
  'de': ['Das ist der <em>erste</em> Satz.', `Ihr Name ist ${NAME}.`],
  'el': ['Αυτή είναι η <em>πρώτη</em> πρόταση.', `Το όνομά της είναι ${NAME}.`],
  'es': ['Esta es la <em>primera</em> frase.', `Su nombre es ${NAME}.`],
  'et': ['See on <em>esimene</em> lause.', `Tema nimi on ${NAME}.`],
  'fa': ['این <em>اولین</em> جمله است.', `نام او ${NAME} است.`],
  'fi': ['Tämä on <em>ensimmäinen</em> lause.', `Hänen nimensä on ${NAME}.`],
  'fr': ["C'est la <em>première</em> phrase.", `Son nom est ${NAME}.`],
  'gu': ['આ <em>પહેલું</em> વાક્ય છે.', `તેનું નામ ${NAME} છે.`],
  'he': ['זהו המשפט ה<em>ראשון</em>.', `שמה הוא ${NAME}.`],
  'hi': ['यह <em>पहला</em> वाक्य है।', `उसका नाम ${NAME} है।`],
  'hr': ['Ovo je <em>prva</em> rečenica.', `Njezino ime je ${NAME}.`],
  'hu': ['Ez az <em>első</em> mondat.', `A neve ${NAME}.`],
  'id': ['Ini adalah kalimat <em>pertama</em>.', `Namanya adalah ${NAME}.`],
  'is': ['Þetta er <em>fyrsta</em> setningin.', `Hún heitir ${NAME}.`],
  'it': ['Questa è la <em>prima</em> frase.', `Il suo nome è ${NAME}.`],
  'ja': ['これは<em>最初の</em>文です。', `彼女の名前は ${NAME} です。`],
  'kn': ['ಇದು <em>ಮೊದಲ</em> ವಾಕ್ಯ.', `ಅವಳ ಹೆಸರು ${NAME}.`],
  'ko': ['이것은 <em>첫 번째</em> 문장입니다。', `그녀의 이름은 ${NAME} 입니다。`],
  'lt': ['Tai yra <em>pirmas</em> sakinys.', `Jos vardas yra ${NAME}.`],
  'lv': ['Šis ir <em>pirmais</em> teikums.', `Viņas vārds ir ${NAME}.`],
  'ml': ['ഇത് <em>ആദ്യത്തെ</em> വാക്യമാണ്.', `അവളുടെ പേര് ${NAME} എന്നാണ്.`],
  'mr': ['हे <em>पहिले</em> वाक्य आहे.', `तिचे नाव ${NAME} आहे.`],
  'ms': ['Ini ialah ayat <em>pertama</em>.', `Namanya ialah ${NAME}.`],
  'mt': ['Din hija l-<em>ewwel</em> sentenza.', `Jisimha ${NAME}.`],
  'nl': ['Dit is de <em>eerste</em> zin.', `Haar naam is ${NAME}.`],
  'no': ['Dette er den <em>første</em> setningen.', `Navnet hennes er ${NAME}.`],
  'pa': ['ਇਹ <em>ਪਹਿਲਾ</em> ਵਾਕ ਹੈ।', `ਉਸਦਾ ਨਾਮ ${NAME} ਹੈ।`],
  'pl': ['To jest <em>pierwsze</em> zdanie.', `Ma na imię ${NAME}.`],
  'pt': ['Esta é a <em>primeira</em> frase.', `O nome dela é ${NAME}.`],
  'ro': ['Aceasta este <em>prima</em> propoziție.', `Numele ei este ${NAME}.`],
  'ru': ['Это <em>первое</em> предложение.', `Её зовут ${NAME}.`],
  'sk': ['Toto je <em>prvá</em> veta.', `Volá sa ${NAME}.`],
  'sl': ['To je <em>prvi</em> stavek.', `Ime ji je ${NAME}.`],
  'sv': ['Det här är den <em>första</em> meningen.', `Hennes namn är ${NAME}.`],
  'sw': ['Hii ni sentensi ya <em>kwanza</em>.', `Jina lake ni ${NAME}.`],
  'ta': ['இது <em>முதல்</em> வாக்கியம்.', `அவள் பெயர் ${NAME}.`],
  'te': ['ఇది <em>మొదటి</em> వాక్యం.', `ఆమె పేరు ${NAME}.`],
  'th': ['นี่คือประโยค<em>แรก</em>', `เธอชื่อ ${NAME}`],
  'tr': ['Bu <em>ilk</em> cümledir.', `Onun adı ${NAME}.`],
  'uk': ['Це <em>перше</em> речення.', `Її звати ${NAME}.`],
  'ur': ['یہ <em>پہلا</em> جملہ ہے۔', `اس کا نام ${NAME} ہے۔`],
  'vi': ['Đây là câu <em>đầu tiên</em>.', `Tên cô ấy là ${NAME}.`],
  'zu': ['Lona umusho <em>wokuqala</em>.', `Igama lakhe ngu-${NAME}.`],
  'default': ['This is the <em>first</em> sentence.', `Her name is ${NAME}.`],
};

/** The translations that the reply to the example input holds, by target language. */
export const PROMPT_EXAMPLE_OUTPUTS: Record<string, { id: number; trans: string }[]> =
  Object.fromEntries(
    Object.entries(EXAMPLE_SENTENCES).map(([language, [first, name]]) => [
      language,
      [
        { id: 0, trans: first },
        { id: 1, trans: '---' },
        { id: 2, trans: name },
      ],
    ]),
  );
