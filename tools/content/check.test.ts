import { expect, it } from 'vitest';
import { contentFaults } from './check.ts';

it('ships sound words, colors, levels and names', () => {
  expect(contentFaults()).toEqual([]);
});
