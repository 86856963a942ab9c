import { loudness, peak } from './loudness.ts';
import type { Recipe } from './recipes.ts';
import { addRoom, sampleRate, seededRandom } from './synth.ts';

/** Loudness of a normal sound in decibels. The reserve above it is for sounds that play at once. */
const familyLoudness = -17;
const highestPeak = 10 ** (-1.5 / 20);

/** Returns the samples of a sound: with its final loudness, and silent at both ends. */
export function render(name: string, recipe: Recipe): Float32Array {
  const out = new Float32Array(Math.round((recipe.length * sampleRate) / 1000));
  const random = seededRandom(name);
  for (const voice of recipe.voices) voice(out, random);
  if (recipe.length >= 400) addRoom(out, 0.16);
  fadeEnds(out, recipe.fade ?? Math.min(recipe.length * 0.35, 350));
  level(out, familyLoudness + (recipe.loudness ?? 0));
  return out;
}

function fadeEnds(out: Float32Array, milliseconds: number): void {
  const rise = Math.round(sampleRate * 0.0008);
  for (let i = 0; i < rise; i++) out[i]! *= i / rise;
  const fall = Math.round((milliseconds * sampleRate) / 1000);
  for (let i = 0; i < fall; i++) {
    out[out.length - 1 - i]! *= 0.5 - 0.5 * Math.cos((Math.PI * i) / fall);
  }
}

function level(out: Float32Array, target: number): void {
  scale(out, 10 ** ((target - loudness(out)) / 20));
  const highest = peak(out);
  if (highest <= highestPeak) return;
  // Short knocks would need much higher peaks than others to seem as loud, so their peaks are rounded.
  const knee = highestPeak * 0.7;
  for (let i = 0; i < out.length; i++) {
    const sample = Math.abs(out[i]!);
    if (sample <= knee) continue;
    const room = highestPeak - knee;
    out[i] = Math.sign(out[i]!) * (knee + room * Math.tanh((sample - knee) / room));
  }
}

function scale(out: Float32Array, factor: number): void {
  for (let i = 0; i < out.length; i++) out[i]! *= factor;
}
