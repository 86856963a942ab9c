import { asFields } from '../records/fields';
import { type Word, wordFromJson, wordToJson } from '../records/Word';
import type { PreferenceStore } from '../registry/contracts/PreferenceStore';
import type { WordChoice } from '../registry/contracts/WordService';

const wordsKey = (id: string) => `${id}:ws:words`;
const specialWordsKey = (id: string) => `${id}:ws:specialwords`;
const dailySpecialWordKey = (id: string) => `${id}:ws:dailySpecialWord`;

const idsKey = 'ws:ids';
/** Most saved choices. Those of games that never went on would pile up until the phone's storage is full. */
const maxChoices = 100;

const textOf = (word: Word) => JSON.stringify(wordToJson(word));

function wordOf(text: string): Word {
  const word = wordFromJson(asFields(JSON.parse(text)));
  if (!word.word) throw new Error('An empty word is no word');
  return word;
}

/** Saves the offered words of a game or group on this device, so that reopening the selection shows the same ones. */
export class WordChoiceCache {
  constructor(private readonly preferences: PreferenceStore) {}

  save(id: string, choice: WordChoice): void {
    const { easy, medium, hard } = choice.words;
    void this.preferences.setStringListPreference(wordsKey(id), [easy, medium, hard].map(textOf));
    void this.preferences.setStringListPreference(specialWordsKey(id), choice.specialWords.map(textOf));
    if (choice.dailySpecialWord) this.saveDailyWord(id, choice.dailySpecialWord);
    const ids = new Set([id, ...(this.preferences.readStringListPreference(idsKey) ?? [])]);
    void this.preferences.setStringListPreference(idsKey, [...ids].slice(0, maxChoices));
    for (const old of [...ids].slice(maxChoices)) this.clear(old);
  }

  saveDailyWord(id: string, word: Word | undefined): void {
    const key = dailySpecialWordKey(id);
    void (word
      ? this.preferences.setStringPreference(key, textOf(word))
      : this.preferences.removePreference(key));
  }

  /** Returns undefined if there is no saved choice or it can't be read. */
  load(id: string): WordChoice | undefined {
    try {
      const words = this.preferences.readStringListPreference(wordsKey(id))?.map(wordOf) ?? [];
      const specialWords = this.preferences.readStringListPreference(specialWordsKey(id))?.map(wordOf) ?? [];
      const daily = this.preferences.readPreferenceString(dailySpecialWordKey(id));
      const [easy, medium, hard] = words;
      if (!easy || !medium || !hard || specialWords.length === 0) return undefined;
      return {
        words: { easy, medium, hard },
        specialWords,
        ...(daily && { dailySpecialWord: wordOf(daily) }),
      };
    } catch {
      return undefined;
    }
  }

  clear(id: string): void {
    for (const key of [wordsKey(id), specialWordsKey(id), dailySpecialWordKey(id)]) {
      void this.preferences.removePreference(key);
    }
  }
}
