import profaneWords from '../../assets/data/profane_words.json' with { type: 'json' };
import { containsProfanity } from '../../src/services/profanity.ts';

interface NameWords {
  readonly adjectives: readonly string[];
  readonly nouns: readonly string[];
}

/**
 * An adjective and a noun can form a profane word or phrase where they meet. Removes either the adjectives or the
 * nouns that are part of it, whichever are fewer.
 */
export function dropBadMeetings({ adjectives, nouns }: NameWords): NameWords {
  let [before, after] = [adjectives, nouns];
  for (const entry of profaneWords) {
    if (!entry.includes(' ') && !containsProfanity(`a${entry}a`)) continue;
    for (let cut = 1; cut < entry.length; cut++) {
      const ends = before.filter((word) => word.endsWith(entry.slice(0, cut)));
      const starts = after.filter((word) => word.startsWith(entry.slice(cut).replace(/^[- ]/, '')));
      if (ends.length === 0 || starts.length === 0) continue;
      if (ends.length < starts.length) before = before.filter((word) => !ends.includes(word));
      else after = after.filter((word) => !starts.includes(word));
    }
  }
  return { adjectives: before, nouns: after };
}
