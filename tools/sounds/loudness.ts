import { sampleRate } from './synth.ts';

/** Seconds over which the ear adds up loudness: a shorter sound seems quieter than its peak. */
const integration = 0.2;

/**
 * Returns the loudest moment of a sound in decibels, weighted as the ear hears: high tones count more, very low ones
 * hardly.
 */
export function loudness(sound: Float32Array): number {
  const weighted = biquad(
    biquad(sound, [1.53084, -2.65098, 1.16907, -1.66364, 0.7126]),
    [1, -2, 1, -1.98917, 0.9892],
  );
  const window = Math.round(integration * sampleRate);
  let energy = 0;
  let most = 1e-12;
  for (let i = 0; i < weighted.length; i++) {
    energy += weighted[i]! ** 2;
    if (i >= window) energy -= weighted[i - window]! ** 2;
    most = Math.max(most, energy);
  }
  return 10 * Math.log10(most / window);
}

export function peak(sound: Float32Array): number {
  return sound.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
}

type Coefficients = readonly [b0: number, b1: number, b2: number, a1: number, a2: number];

function biquad(sound: Float32Array, [b0, b1, b2, a1, a2]: Coefficients): Float32Array {
  const out = new Float32Array(sound.length);
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  for (let i = 0; i < sound.length; i++) {
    const x = sound[i]!;
    const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    [x2, x1, y2, y1] = [x1, x, y1, y];
    out[i] = y;
  }
  return out;
}
