import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { soundNames } from '../../src/records/soundNames';
import { peak } from './loudness';
import { recipes } from './recipes';
import { render } from './render';

test('every sound of the game exists', () => {
  const made = readdirSync(new URL('../../assets/audio/', import.meta.url)).map((file) => `audio/${file}`);
  expect(made.sort()).toEqual([...soundNames].sort());
});

test.each(soundNames)('%s begins and ends in silence, and isn’t too loud to play with others', (name) => {
  const sound = render(name, recipes[name]);
  const ends = [...sound.subarray(0, 4), ...sound.subarray(-20)].map(Math.abs);
  expect(Math.max(...ends)).toBeLessThan(0.005);
  expect(peak(sound)).toBeLessThan(0.85);
});
