import { expect, it } from 'vitest';
import { contentFaults } from './check.ts';

it('ships valid words, colors, levels and names', () => {
  expect(contentFaults()).toEqual([]);
});
