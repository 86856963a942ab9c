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

/** Harmless words contain these, such as peacock, grass and skyscraper. So they count only as whole words. */
const partsOfGoodWords = new Set([
  'anal',
  'anus',
  'arse',
  'ass',
  'boner',
  'chink',
  'clit',
  'cock',
  'cum',
  'damn',
  'dildo',
  'fag',
  'gook',
  'horny',
  'kys',
  'milf',
  'minge',
  'mofo',
  'nazi',
  'orgies',
  'orgy',
  'paki',
  'pedo',
  'piss',
  'raghead',
  'rape',
  'rapist',
  'sex',
  'spunk',
  'tits',
  'turd',
  'twat',
  'wank',
]);

/** Names of towns, people and flowers that contain another one. */
const goodNames =
  /\b([lr]?ak|dik|har|li[fpv]|ni|ri)shit|[ty]oshit(?=[aeo])|[aeiou]shita(?![a-z])|\bshital\b|booboo|clitheroe|fuku(?=i\b|[a-z]{2})|m[ae]hboob|peniston|porn(chai|thip)|(jira|natta|siri|som|supa|wilai)porn|pussy ?(cat|willow)|scunthorpe|slut[sz]k/g;

/** Returns whether the text contains a listed phrase, or a listed word even inside longer ones. For names. */
export function containsProfanity(text: string, listed: readonly string[] = profaneWords): boolean {
  const lower = text.toLowerCase().replace(goodNames, ' ');
  const words = ` ${lower.split(/\P{L}+/u).join(' ')} `;
  return listed.some((entry) =>
    entry.includes(' ') || partsOfGoodWords.has(entry)
      ? ['', 's', 'd'].some((ending) => words.includes(` ${entry}${ending} `))
      : lower.includes(entry),
  );
}
