// Makes every sound of the game again: `npm run sounds`. Only this command needs ffmpeg, since the results are
// committed.
import { spawnSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import { soundNames } from '../../src/records/soundNames.ts';
import { loudness, peak } from './loudness.ts';
import { recipes } from './recipes.ts';
import { render } from './render.ts';
import { sampleRate } from './synth.ts';

const assets = fileURLToPath(new URL('../../assets/', import.meta.url));
const decibels = (amplitude: number) => (20 * Math.log10(amplitude)).toFixed(1);

function ffmpeg(args: readonly string[], input: Uint8Array): Buffer {
  const { status, stdout, stderr, error } = spawnSync('ffmpeg', ['-v', 'error', ...args], {
    input,
    maxBuffer: 1 << 26,
  });
  if (error) {
    console.error(`Making sounds needs ffmpeg: ${error.message}`);
    process.exit(1);
  }
  if (status !== 0) throw new Error(`ffmpeg: ${stderr}`);
  return stdout;
}

mkdirSync(`${assets}audio`, { recursive: true });
let total = 0;
console.log('sound                       ms   peak dB  loudness dB     KB');
for (const name of soundNames) {
  const sound = render(name, recipes[name]);
  const raw = ['-f', 'f32le', '-ar', String(sampleRate), '-ac', '1'];
  const bitrate = sound.length > sampleRate ? '80k' : '112k';
  const encoded = ffmpeg(
    [
      ...raw,
      '-i',
      '-',
      // A moment of silence, which the game skips, keeps the encoder's hiss away from sharp beginnings.
      '-af',
      'adelay=576S',
      '-c:a',
      'libmp3lame',
      '-b:a',
      bitrate,
      '-map_metadata',
      '-1',
      '-id3v2_version',
      '0',
      '-f',
      'mp3',
      '-',
    ],
    new Uint8Array(sound.buffer),
  );
  writeFileSync(`${assets}${name}`, encoded);
  total += encoded.length;

  // Measures the encoded sound, since that is the one players hear.
  const decoded = ffmpeg(['-f', 'mp3', '-i', '-', ...raw, '-'], encoded);
  const heard = new Float32Array(new Uint8Array(decoded).buffer);
  console.log(
    basename(name, '.mp3').padEnd(26),
    String(Math.round((heard.length * 1000) / sampleRate)).padStart(4),
    decibels(peak(heard)).padStart(8),
    loudness(heard).toFixed(1).padStart(11),
    (encoded.length / 1024).toFixed(1).padStart(8),
  );
}
console.log(`${soundNames.length} sounds, ${(total / 1024).toFixed(0)} KB together`);
