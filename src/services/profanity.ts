import profaneWords from '../../assets/data/profane_words.json' with { type: 'json' };

/** Masks listed words that stand alone, and keeps the spacing. For texts that are sent in any case. */
export function censorText(text: string): string {
  return censorWords(profaneWords, text);
}

export function censorWords(listed: readonly string[], text: string): string {
  return text
    .split(' ')
    .map((word) => (listed.includes(word.toLowerCase()) ? '*'.repeat(word.toLowerCase().length) : word))
    .join(' ');
}

/**
 * Harmless words contain these: peacock, therapist, torpedo, canal, Essex, Nazir. So they count only as whole words.
 */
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

/** Returns whether the text contains a listed word or phrase, even inside longer words. For names. */
export function containsProfanity(text: string, listed: readonly string[] = profaneWords): boolean {
  const lower = text.toLowerCase();
  const words = lower.split(/[^a-z]+/);
  return listed.some((entry) =>
    partsOfGoodWords.has(entry) ? words.includes(entry) : lower.includes(entry),
  );
}
