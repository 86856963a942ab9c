import { day, hour, minute, second } from '../state/durations';

/** Characters that are drawn as pictures, and all that consist of two units, such as the letters of fancy names. */
const emojiLike = /^(?:\u00a9|\u00ae|[\u2000-\u3300]|[\ud800-\udbff])/;

/** Cuts the text to `length` characters and adds three dots. Text that is only one character longer isn't cut. */
export function ellipsize(text: string, length: number): string {
  if (text.length < length + 2) return text;
  const cut = emojiLike.test(text.slice(length - 1, length + 1)) ? length - 1 : length;
  return `${text.slice(0, cut)}...`;
}

/** Returns whether nothing of the text can be seen. Besides spaces, there are letters and signs without any ink. */
export const isBlank = (text: string): boolean => !/[^\s\p{Default_Ignorable_Code_Point}\u2800]/u.test(text);

const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff]/;

/**
 * Prepares a name for use inside a sentence. Without it, a name in Arabic or Hebrew also changes the order of the words
 * and signs around it. Elements need no such help: `<b>` and `<bdi>` isolate what they contain.
 */
export const isolateName = (name: string): string => (rightToLeft.test(name) ? `\u2068${name}\u2069` : name);

export function pluralize(word: string, count: number): string {
  if (count === 1) return word;
  return word.endsWith('s') ? `${word}es` : `${word}s`;
}

const units = { day, hour, minute, second } as const;
type Unit = keyof typeof units;

/** Returns a time in its largest whole unit. If it is shorter than the smallest one, the count is 0. */
export function largestUnit(milliseconds: number, smallest: Unit = 'second'): [count: number, unit: Unit] {
  const names = Object.keys(units) as Unit[];
  const larger = names.slice(0, names.indexOf(smallest));
  const unit = larger.find((name) => milliseconds >= units[name]) ?? smallest;
  return [Math.max(0, Math.floor(milliseconds / units[unit])), unit];
}

const shortNames: Readonly<Partial<Record<Unit, string>>> = { hour: 'hr', minute: 'min' };

/** Returns a text such as "2 days", "1 hr" or "59 seconds". */
export function formatDurationShort(milliseconds: number): string {
  const [count, unit] = largestUnit(milliseconds);
  return `${count} ${pluralize(shortNames[unit] ?? unit, count)}`;
}

const thousands = ['', 'K', 'M', 'B', 'T'];

/** Returns e.g. "1.23K" for 1234. Written out, since a slow phone takes long to create its first number format. */
export function compactNumber(number: number): string {
  const rounded = Number(number.toPrecision(3));
  const power = thousands.findLastIndex((_, power) => rounded >= 1000 ** power);
  return power > 0 ? `${rounded / 1000 ** power}${thousands[power]}` : String(rounded);
}

/** Returns e.g. "1,234,567". Written out for the same reason. */
export const groupDigits = (number: number): string => String(number).replace(/\B(?=(\d{3})+$)/g, ',');
