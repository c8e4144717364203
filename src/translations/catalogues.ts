/** The UI texts of one language, by their ids. A text without an entry keeps its English default. */
export type TextCatalogue = Readonly<Record<string, string>>;

/**
 * The languages that the app speaks, by their three-letter codes; a catalogue is read when its language is chosen.
 * English stands in the code, beside what shows it; `notShown.json` has that of the texts that no screen shows.
 */
export const catalogues: Readonly<Record<string, () => TextCatalogue>> = {
  eng: () => ({}),
  swe: () => require('./swe.json'),
  por: () => require('./por.json'),
  rus: () => require('./rus.json'),
  ita: () => require('./ita.json'),
  ell: () => require('./ell.json'),
  spa: () => require('./spa.json'),
  deu: () => require('./deu.json'),
  fra: () => require('./fra.json'),
  zho: () => require('./zho.json'),
};
