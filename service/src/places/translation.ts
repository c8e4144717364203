/** Short phrases of everyday work; each line holds the same one in every language. */
const phrases = [
  {
    en: 'hello',
    sv: 'hej',
    de: 'hallo',
    fr: 'bonjour',
    es: 'hola',
    it: 'ciao',
    pt: 'olá',
    ar: 'مرحبا',
    he: 'שלום',
  },
  {
    en: 'good morning',
    sv: 'god morgon',
    de: 'guten morgen',
    fr: 'bonjour',
    es: 'buenos días',
    it: 'buongiorno',
    pt: 'bom dia',
    ar: 'صباح الخير',
    he: 'בוקר טוב',
  },
  {
    en: 'thank you',
    sv: 'tack',
    de: 'danke',
    fr: 'merci',
    es: 'gracias',
    it: 'grazie',
    pt: 'obrigado',
    ar: 'شكرا',
    he: 'תודה',
  },
  { en: 'yes', sv: 'ja', de: 'ja', fr: 'oui', es: 'sí', it: 'sì', pt: 'sim', ar: 'نعم', he: 'כן' },
  { en: 'no', sv: 'nej', de: 'nein', fr: 'non', es: 'no', it: 'no', pt: 'não', ar: 'لا', he: 'לא' },
  {
    en: 'perfect',
    sv: 'perfekt',
    de: 'perfekt',
    fr: 'parfait',
    es: 'perfecto',
    it: 'perfetto',
    pt: 'perfeito',
    ar: 'ممتاز',
    he: 'מצוין',
  },
  {
    en: 'see you tomorrow',
    sv: 'vi ses i morgon',
    de: 'bis morgen',
    fr: 'à demain',
    es: 'hasta mañana',
    it: 'a domani',
    pt: 'até amanhã',
    ar: 'إلى اللقاء غدا',
    he: 'להתראות מחר',
  },
  {
    en: 'are you open on public holidays?',
    sv: 'har ni öppet på röda dagar?',
    de: 'haben sie an feiertagen geöffnet?',
    fr: 'êtes-vous ouverts les jours fériés ?',
    es: '¿abren los días festivos?',
    it: 'siete aperti nei giorni festivi?',
    pt: 'abrem nos feriados?',
    ar: 'هل تفتحون أيام العطل؟',
    he: 'אתם פתוחים בחגים?',
  },
  {
    en: 'when will the samples arrive?',
    sv: 'när kommer proverna?',
    de: 'wann kommen die muster?',
    fr: 'quand arrivent les échantillons ?',
    es: '¿cuándo llegan las muestras?',
    it: 'quando arrivano i campioni?',
    pt: 'quando chegam as amostras?',
    ar: 'متى تصل العينات؟',
    he: 'מתי יגיעו הדוגמאות?',
  },
  {
    en: 'do you sell hand grinders?',
    sv: 'säljer ni handkvarnar?',
    de: 'verkaufen sie handmühlen?',
    fr: 'vendez-vous des moulins manuels ?',
    es: '¿venden molinillos manuales?',
    it: 'vendete macinini manuali?',
    pt: 'vendem moinhos manuais?',
    ar: 'هل تبيعون مطاحن يدوية؟',
    he: 'אתם מוכרים מטחנות ידניות?',
  },
] satisfies Record<string, string>[];

/**
 * Taken from the first phrase alone, so a new language has to be added there to be listed, and to
 * the other phrases to be translated.
 */
export const translationLanguages = Object.keys(phrases[0]!);

/**
 * Wider than the literal type of the table, so that any language code can be looked up. An unknown
 * one yields undefined.
 */
type Phrase = Record<string, string | undefined>;

/**
 * Replaces a translation service. It knows the phrases above, sentence by sentence. For other texts it only says which
 * language it would translate to, so that nobody takes the result for a translation.
 */
export function translate(text: string, from: string, to: string): string {
  // A single unknown sentence makes the whole text count as unknown, so no half-translated result
  // is returned.
  let isKnown = true;
  // The separators stay in place. "?" isn't one of them, because the questions in the table
  // include it. From English to German, "Hello, thank you!" is split into "Hello" and " thank you"
  // and becomes "Hallo, danke!".
  const translated = text.replace(/[^.!,\n]+/g, (part) => {
    const words = part.trim();
    // Parts without a letter, such as spaces, digits or an emoji, pass unchanged and don't make
    // the text unknown: "Yes, 5!" becomes "Ja, 5!".
    if (!/\p{L}/u.test(words)) {
      return part;
    }
    // The whole part must match, apart from case and outer spaces. The first hit wins, so French
    // "bonjour" becomes "hello" and not "good morning".
    const phrase = phrases.find((one: Phrase) => one[from] === words.toLowerCase()) as Phrase | undefined;
    const found = phrase?.[to];
    if (!found) {
      isKnown = false;
    }
    // Replaces only the trimmed words, which keeps the spaces around them.
    return part.replace(words, found ?? words);
  });
  // Only the very first letter is raised: "Yes. No." becomes "Ja. nein." in German. An unknown
  // text comes back untouched behind its mark, as in "[de] Where is it?".
  return isKnown ? translated.charAt(0).toUpperCase() + translated.slice(1) : `[${to}] ${text}`;
}
