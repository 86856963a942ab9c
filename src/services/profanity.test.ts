import { expect, it } from 'vitest';
import { censorWords, containsProfanity } from './profanity';

const listed = ['darn', 'holy cow', '🖕'];

it.each([
  ['', ''],
  ['  DARN  it', '  ****  it'],
  ['darn, darned holy cow 🖕', 'darn, darned holy cow **'],
])('masks "%s"', (text, masked) => {
  expect(censorWords(listed, text)).toBe(masked);
});

it('refuses names that contain a listed word', () => {
  const names = ['Goldarnit', 'Holy Cow', 'holycow', 'Ada'];
  expect(names.map((name) => containsProfanity(name, listed))).toEqual([true, true, false, false]);
});

it('refuses slurs as names, but not harmless words that contain them', () => {
  const refused = [
    'Nazi',
    'Nazis',
    'raped',
    'rapist-42',
    'pedo7',
    'Retarded',
    'my cock',
    'KKK',
    'go.die',
    'Shitall',
    'yo shit',
    'kys',
    'F U C K',
  ];
  const fine = [
    'Peacock',
    'Therapist',
    'Torpedo',
    'Canal',
    'Essex',
    'Nazir',
    'Grape',
    'AdamNoble',
    'Scunthorpe',
    'Ken Yamashita',
    'Fukuda',
    'Fukui',
    'Toshitaka',
    'Shital',
    'Supaporn',
    'Harshita',
    'Nishitani',
    'Takeshita',
    'Mahboob',
    'Preminger',
    'Mofokeng',
    'Dildora',
    'Analı',
    'Class Clown',
    'Go Diego',
    'Nice Assist',
    'Skyscraper',
    'Saltwater',
    'Saturday',
  ];
  expect(refused.filter((name) => !containsProfanity(name))).toEqual([]);
  expect(fine.filter((name) => containsProfanity(name))).toEqual([]);
});
