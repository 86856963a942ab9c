import { expect, it } from 'vitest';
import { generateUserName } from './userNames';

const lists = { adjectives: ['brave', 'well-read'], nouns: ['otter', 'ada'] };

it('joins a word of each list and a number below ten to the power of the width', () => {
  expect(generateUserName(lists, '-', 2, () => 0)).toBe('brave-otter0');
  expect(generateUserName(lists, '', 2, () => 0.9999)).toBe('well-readada99');
  expect(generateUserName(lists, '-', 8, () => 0.999999999)).toBe('well-read-ada99999999');
});
