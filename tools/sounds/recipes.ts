import type { SoundName } from '../../src/records/soundNames.ts';
import {
  bell,
  frequency,
  marimba,
  noise,
  pluck,
  sampleRate,
  sine,
  thump,
  type Voice,
  wood,
} from './synth.ts';

export interface Recipe {
  /** Length in milliseconds. */
  readonly length: number;
  /** Decibels relative to the other sounds: those that repeat a thousand times are quieter. */
  readonly loudness?: number;
  readonly voices: readonly Voice[];
  /** For sounds that are cut off or repeated: milliseconds of fade-out at the end. */
  readonly fade?: number;
}

const quiet = -12;
const soft = -9;
const light = -5;
/** Decibels for frequent celebrations, so that rare great moments sound stronger. */
const mild = -3;

/** Everything is in C major and mostly on five tones, so that any two sounds fit together. */
export const recipes: Readonly<Record<SoundName, Recipe>> = {
  // under the finger
  'audio/button_sound.mp3': {
    length: 80,
    loudness: quiet,
    voices: [
      wood('C5', { slideFrom: 'E5', slideTime: 12, decay: 45 }),
      marimba('C6', { decay: 30, level: 0.45 }),
      noise({ path: [2800], decay: 5, level: 0.3 }),
    ],
  },
  'audio/tile_place.mp3': {
    length: 90,
    loudness: soft,
    voices: [
      wood('E5', { decay: 55 }),
      wood('E6', { at: 6, decay: 30, level: 0.3 }),
      noise({ path: [2200], decay: 6, level: 0.5 }),
    ],
  },
  'audio/shuffle_tiles.mp3': {
    length: 300,
    loudness: light,
    voices: [
      wood('G5 D5 A5 E5 C6 G5', { every: 40, decay: 40 }),
      ...[0, 40, 80, 120, 160, 200].map((at) => noise({ at, path: [2200], decay: 6, level: 0.35 })),
    ],
  },
  'audio/recall_tiles.mp3': {
    length: 290,
    loudness: light,
    voices: [wood('C6 A5 G5 E5 D5 C5', { every: 35, decay: 38 })],
  },
  'audio/boost_bomb.mp3': {
    length: 480,
    loudness: mild,
    voices: [
      thump('C5', 'C3', 180),
      noise({ path: [2200, 300], decay: 170, level: 1.2 }),
      wood('G5 E5 C5', { at: 200, every: 40, decay: 110, level: 0.6 }),
    ],
  },
  'audio/boost_hint.mp3': {
    length: 520,
    loudness: mild,
    voices: [bell('E5 G5 C6', { every: 70, decay: 280 })],
  },

  // guessing
  'audio/guess_correct_word.mp3': {
    length: 420,
    loudness: light,
    voices: [marimba('C5', { decay: 280 }), bell('C6', { decay: 280, level: 0.5 })],
  },
  'audio/guess_wrong_word.mp3': {
    length: 260,
    loudness: light,
    voices: [
      pluck('C5 E5', { chord: true, decay: 80 }),
      wood('C5', { decay: 50, level: 0.45 }),
      pluck('A4 C5', { chord: true, at: 90, decay: 130, sag: 0.04 }),
      wood('A4', { at: 90, decay: 60, level: 0.45 }),
    ],
  },
  'audio/give_up.mp3': {
    length: 950,
    loudness: mild,
    voices: [
      pluck('E5 D5 C5', { every: 150, decay: 220 }),
      wood('E5 D5 C5', { every: 150, decay: 90, level: 0.25 }),
      pluck('A4', { at: 450, decay: 420, sag: 0.05 }),
      pluck('E5', { at: 470, decay: 300, sag: 0.05, level: 0.35 }),
      pluck('A3', { at: 450, decay: 300, level: 0.35 }),
    ],
  },
  'audio/give_up_counter.mp3': {
    length: 180,
    loudness: light,
    voices: [
      pluck('G5', { slideFrom: 'C6', slideTime: 35, decay: 110 }),
      wood('G4', { decay: 60, level: 0.35 }),
      noise({ path: [2400, 1400], decay: 14, level: 0.3 }),
    ],
  },

  // drawing and matching
  'audio/drawing_screen_pops.mp3': {
    length: 320,
    loudness: light,
    voices: [
      marimba('C5', { decay: 110 }),
      marimba('G5', { at: 90, slideFrom: 'E5', slideTime: 30, decay: 170 }),
    ],
  },
  'audio/sent_drawing.mp3': {
    length: 800,
    loudness: mild,
    voices: [
      noise({ path: [800, 4000], duration: 230, peak: 0.75, level: 0.9 }),
      marimba('G5', { at: 180, decay: 220 }),
      bell('C6', { at: 260, decay: 480 }),
    ],
  },
  'audio/random_match.mp3': {
    length: 60,
    loudness: soft,
    voices: [marimba('G5', { decay: 34 }), noise({ path: [2000], decay: 8, level: 0.5 })],
  },
  'audio/battle_screen.mp3': {
    length: 1500,
    loudness: mild,
    voices: [
      thump('C4', 'G3', 80, { level: 0.9 }),
      thump('C4', 'G3', 80, { at: 220, level: 0.9 }),
      marimba('C4 G4 C5 E5 G5', { every: 110, decay: 260 }),
      bell('C6', { at: 550, decay: 900, level: 0.8 }),
      marimba('C5', { at: 550, decay: 400, level: 0.6 }),
    ],
  },

  // small pops
  'audio/ftue_bubble_pops.mp3': {
    length: 130,
    loudness: soft,
    voices: [
      sine('C6', { slideFrom: 'E5', slideTime: 45, decay: 70 }),
      sine('C7', { at: 32, decay: 45, level: 0.2 }),
      noise({ path: [1800], decay: 6, level: 0.35 }),
    ],
  },
  'audio/box_open.mp3': {
    length: 220,
    loudness: light,
    voices: [
      thump('C5', 'C4', 50, { level: 0.7 }),
      noise({ path: [2600, 1200], decay: 18, level: 0.5 }),
      wood('G5', { at: 8, decay: 100 }),
      bell('C6', { at: 30, decay: 150, level: 0.45 }),
    ],
  },
  'audio/chat_notification.mp3': {
    length: 260,
    loudness: soft,
    voices: [marimba('E5 G5', { every: 90, decay: 140 })],
  },
  'audio/in_game_notification.mp3': {
    length: 560,
    loudness: light,
    voices: [bell('G5 C6', { every: 100, decay: 360 })],
  },
  'audio/state_switch.mp3': {
    length: 190,
    loudness: soft,
    voices: [pluck('G5 E5', { every: 70, decay: 95 })],
  },
  'audio/whoosh.mp3': {
    length: 380,
    loudness: light,
    voices: [noise({ path: [400, 2500, 600], duration: 370, peak: 0.34, width: 0.55 })],
    fade: 60,
  },

  // coins, points, streaks
  'audio/coin_hit.mp3': {
    length: 120,
    loudness: quiet,
    voices: [bell('G6', { decay: 40, level: 0.8 }), bell('C7', { at: 16, decay: 70 })],
  },
  'audio/celebration_coins_split.mp3': {
    length: 260,
    loudness: soft,
    voices: [bell('E6 G6 E6 G6', { every: 45, decay: 75 })],
  },
  'audio/celebration_streak_count.mp3': {
    length: 180,
    loudness: light,
    voices: [
      marimba('C6', { slideFrom: 'G5', slideTime: 30, decay: 110 }),
      wood('C5', { decay: 70, level: 0.5 }),
      noise({ path: [1600, 3200], decay: 14, level: 0.3 }),
    ],
  },
  'audio/celebration_streak_pops.mp3': {
    length: 480,
    loudness: mild,
    voices: [
      noise({ path: [1000, 4000], duration: 130, peak: 0.6, level: 0.7 }),
      marimba('G5 C6', { at: 120, every: 80, decay: 240 }),
    ],
  },
  'audio/point-hit.mp3': {
    length: 300,
    loudness: light,
    voices: [
      noise({ path: [600, 2500], duration: 160, peak: 0.7, level: 0.7 }),
      marimba('G5 C6', { at: 40, every: 60, decay: 170 }),
    ],
  },
  'audio/point_blast.mp3': {
    length: 140,
    loudness: light,
    voices: [marimba('C5 G5', { chord: true, decay: 95 }), noise({ path: [5000], decay: 25, level: 0.4 })],
  },

  // praise and rewards
  'audio/celebration_text_pops.mp3': {
    length: 780,
    voices: [marimba('C5 E5 G5', { every: 55, decay: 200 }), bell('C6', { at: 165, decay: 460 })],
  },
  'audio/magic_wand.mp3': {
    length: 1050,
    loudness: mild,
    voices: [
      bell('C6 D6 E6 G6 A6 C7', { every: 45, decay: 520 }),
      noise({ path: [4000, 8000], duration: 900, peak: 0.3, level: 0.1 }),
    ],
  },
  'audio/chest_down.mp3': {
    length: 300,
    loudness: light,
    voices: [
      thump('G4', 'C3', 110, { level: 0.5 }),
      wood('C5 G5', { chord: true, decay: 90 }),
      noise({ path: [2200, 700], decay: 40, level: 0.9 }),
      wood('E5', { at: 85, decay: 60, level: 0.35 }),
      noise({ at: 85, path: [1800], decay: 14, level: 0.35 }),
    ],
  },
  'audio/gift_open.mp3': {
    length: 1400,
    voices: [
      tremble(400),
      thump('C4', 'C3', 70, { at: 400 }),
      noise({ at: 400, path: [1200, 3500], duration: 160, peak: 0.15, level: 0.5 }),
      bell('C5 E5 G5 C6', { at: 420, every: 50, decay: 700 }),
    ],
  },
  'audio/mystery_open.mp3': {
    length: 1000,
    voices: [
      thump('C4', 'C3', 60),
      noise({ path: [1200, 3500], duration: 160, peak: 0.15, level: 0.5 }),
      bell('C5 E5 G5 C6', { at: 30, every: 50, decay: 700 }),
    ],
  },
  'audio/reward_opt.mp3': {
    length: 1200,
    loudness: mild,
    voices: [
      marimba('C5 E5', { every: 90, decay: 220 }),
      bell('G5 C6 E6', { at: 500, every: 50, decay: 560 }),
    ],
  },
  'audio/canvas_earn.mp3': {
    length: 1900,
    voices: [
      noise({ path: [500, 3000], duration: 300, peak: 0.8, level: 0.7 }),
      marimba('C5 E5 G5', { at: 250, every: 90, decay: 320 }),
      bell('C6 E6', { at: 550, chord: true, decay: 1200 }),
      marimba('C4', { at: 550, decay: 600, level: 0.6 }),
    ],
  },
  'audio/big_celebration.mp3': {
    length: 2300,
    loudness: 2,
    voices: [
      marimba('C4 E4 G4 C5 E5 G5', { every: 100, decay: 260 }),
      noise({ at: 560, path: [2000, 6000], duration: 380, peak: 0.4, level: 0.35 }),
      thump('C4', 'C3', 120, { at: 700, level: 0.7 }),
      bell('C5 E5 G5 C6', { at: 700, chord: true, decay: 1400, level: 1.4 }),
      marimba('C4 G4', { at: 700, chord: true, decay: 700, level: 0.4 }),
    ],
  },

  // the tutorial's own
  'audio/welcome.mp3': {
    length: 1700,
    voices: [
      marimba('C4 G4 C5 E5', { every: 120, decay: 320 }),
      bell('G5 C6', { at: 500, chord: true, decay: 1000 }),
      marimba('C4', { at: 500, decay: 500, level: 0.5 }),
    ],
  },
  'audio/ftue_guess.mp3': {
    length: 3600,
    loudness: light,
    voices: [
      marimba('C5 E5 A5 G5 C5 E5 G5 E5 D5 E5 A5 G5 C5 E5 D5 A4 C5 E5', { every: 200, decay: 150 }),
      wood('C4 A3 C4 A3 C4', { every: 800, decay: 140, level: 0.5 }),
      ...Array.from({ length: 18 }, (_, step) =>
        noise({ at: step * 200 + 100, path: [step % 2 ? 2200 : 3000], decay: 9, level: 0.25 }),
      ),
    ],
    fade: 60,
  },
  'audio/ftue_end.mp3': {
    length: 1900,
    voices: [
      marimba('C5 D5 E5 G5', { every: 130, decay: 260 }),
      bell('C6', { at: 560, decay: 1100 }),
      marimba('C5 E5', { at: 560, chord: true, decay: 600, level: 0.8 }),
    ],
  },
  'audio/ftue_born_artist.mp3': {
    length: 2300,
    loudness: 2,
    voices: [
      marimba('G4', { decay: 150 }),
      marimba('G4', { at: 120, decay: 150 }),
      marimba('C5', { at: 240, decay: 300 }),
      marimba('E5', { at: 480, decay: 300 }),
      bell('C5 E5 G5', { at: 720, chord: true, decay: 1300, level: 1.3 }),
      marimba('C4 G4', { at: 720, chord: true, decay: 700, level: 0.4 }),
    ],
  },
};

/** A rising tone that trembles eight times a second, for a box that is about to burst. */
function tremble(duration: number): Voice {
  const length = (duration * sampleRate) / 1000;
  const [low, high] = [frequency('C4'), frequency('G4')];
  return (out) => {
    let phase = 0;
    for (let i = 0; i < length; i++) {
      const part = i / length;
      const shake = 1 + 0.03 * Math.sin((2 * Math.PI * 8 * i) / sampleRate);
      phase += (2 * Math.PI * low * (high / low) ** part * shake) / sampleRate;
      const swell = Math.min(part * 4, (1 - part) * 10, 1);
      // The octave keeps the tone audible on small speakers.
      out[i]! += 0.4 * swell * (Math.sin(phase) + 0.8 * Math.sin(2 * phase));
    }
  };
}
