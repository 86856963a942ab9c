import profaneWords from '../../assets/data/profane_words.json' with { type: 'json' };

/** Masks every listed word that stands alone; the spacing stays. For texts that are sent all the same. */
export function censorText(text: string): string {
  return censorWords(profaneWords, text);
}

export function censorWords(listed: readonly string[], text: string): string {
  return text
    .split(' ')
    .map((word) => (listed.includes(word.toLowerCase()) ? '*'.repeat(word.toLowerCase().length) : word))
    .join(' ');
}

/** Good words have these in them: peacock, therapist, torpedo, canal, Essex, Nazir. They count only by themselves. */
const partsOfGoodWords = new Set([
  'anal',
  'cock',
  'fag',
  'nazi',
  'paki',
  'pedo',
  'rape',
  'rapist',
  'sex',
  'tits',
]);

/** Whether a listed word or phrase stands anywhere in the text, inside longer words too. For names. */
export function containsProfanity(text: string, listed: readonly string[] = profaneWords): boolean {
  const lower = text.toLowerCase();
  const words = lower.split(/[^a-z]+/);
  return listed.some((entry) =>
    partsOfGoodWords.has(entry) ? words.includes(entry) : lower.includes(entry),
  );
}
