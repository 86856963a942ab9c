import type { SoundName } from '../../records/soundNames';

/** Pitches in semitones for sounds that follow each other quickly. All of them stay in the game's key. */
const tunes: { readonly [name in SoundName]?: readonly number[] } = {
  'audio/tile_place.mp3': [-4, -2, 0, 3, 5, 8],
  // As many as the longest words have letters.
  'audio/guess_correct_word.mp3': [0, 2, 4, 7, 9, 12, 9, 12, 14, 12, 14, 16],
  'audio/coin_hit.mp3': [0, 2, -3, 7, -5],
  'audio/point_blast.mp3': [0, 2, 7, 9, 12, 14],
  'audio/random_match.mp3': [0, -3],
  'audio/box_open.mp3': [0, 2, 7],
  'audio/give_up_counter.mp3': [0, -3, -5],
};

/** Milliseconds without the sound after which its tune starts again. */
const tuneTimeout = 1500;

/** Changes the pitch of sounds that are often repeated, so that they don't sound mechanical. */
export class Tunes {
  private readonly rows = new Map<SoundName, { readonly heard: number; readonly step: number }>();

  /** Returns the speed at which to play the sound this time. */
  next(sound: SoundName): number {
    const tune = tunes[sound];
    if (!tune) return 1;
    const now = performance.now();
    const last = this.rows.get(sound);
    const step = last && now - last.heard < tuneTimeout ? (last.step + 1) % tune.length : 0;
    this.rows.set(sound, { heard: now, step });
    return 2 ** (tune[step]! / 12);
  }
}
