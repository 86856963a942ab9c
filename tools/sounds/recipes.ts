import type { SoundName } from '../../src/services/audio/soundNames.ts';
import { bell, marimba, noise, pluck, sine, thump, type Voice } from './synth.ts';

export interface Recipe {
  /** Milliseconds. */
  readonly length: number;
  /** Decibels against the family: sounds that repeat a thousand times are quieter. */
  readonly loudness?: number;
  readonly voices: readonly Voice[];
  /** For sounds that are cut off or repeated: the last milliseconds in which they fade. */
  readonly fade?: number;
}

const quiet = -12;
const soft = -9;
const light = -5;

/** Everything is in C major and mostly on five tones, so that any two sounds may meet. */
export const recipes: Readonly<Record<SoundName, Recipe>> = {
  // under the finger
  'audio/button_sound.mp3': { length: 70, loudness: quiet, voices: [marimba('C5', { decay: 45 })] },
  'audio/tile_place.mp3': {
    length: 80,
    loudness: soft,
    voices: [marimba('E5', { decay: 50 }), noise({ path: [1500], decay: 6, level: 0.6 })],
  },
  'audio/shuffle_tiles.mp3': {
    length: 300,
    loudness: light,
    voices: [
      marimba('G5 D5 A5 E5 C6 G5', { every: 40, decay: 55 }),
      ...[0, 40, 80, 120, 160, 200].map((at) => noise({ at, path: [1700], decay: 6, level: 0.35 })),
    ],
  },
  'audio/recall_tiles.mp3': {
    length: 290,
    loudness: light,
    voices: [marimba('C6 A5 G5 E5 D5 C5', { every: 35, decay: 65 })],
  },
  'audio/boost_bomb.mp3': {
    length: 480,
    voices: [
      thump('C5', 'C3', 180),
      noise({ path: [1500, 200], decay: 150, level: 1.1 }),
      marimba('G4 E4 C4', { at: 200, every: 40, decay: 140, level: 0.55 }),
    ],
  },
  'audio/boost_hint.mp3': { length: 520, voices: [bell('E5 G5 C6', { every: 70, decay: 280 })] },

  // guessing
  'audio/guess_correct_word.mp3': {
    length: 220,
    loudness: light,
    voices: [marimba('E5', { decay: 170 }), bell('C6', { decay: 170, level: 0.5 })],
  },
  'audio/guess_wrong_word.mp3': {
    length: 260,
    loudness: light,
    voices: [
      pluck('C4 A3', { chord: true, decay: 100 }),
      pluck('C4 A3', { chord: true, at: 90, decay: 130 }),
    ],
  },
  'audio/give_up.mp3': {
    length: 950,
    voices: [pluck('E4 D4 C4', { every: 150, decay: 220 }), pluck('A3', { at: 450, decay: 420, sag: 0.05 })],
  },
  'audio/give_up_counter.mp3': {
    length: 180,
    loudness: light,
    voices: [pluck('G4', { slideFrom: 'C5', decay: 120 })],
  },

  // drawing and matching
  'audio/drawing_screen_pops.mp3': {
    length: 320,
    loudness: light,
    voices: [
      marimba('C5', { decay: 110 }),
      marimba('G5', { at: 90, slideFrom: 'D5', slideTime: 30, decay: 170 }),
    ],
  },
  'audio/sent_drawing.mp3': {
    length: 800,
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
    length: 100,
    loudness: soft,
    voices: [sine('G5', { slideFrom: 'C5', slideTime: 50, decay: 70 })],
  },
  'audio/box_open.mp3': {
    length: 200,
    loudness: light,
    voices: [thump('C4', 'C3', 50), marimba('G5', { decay: 130, level: 0.7 })],
  },
  'audio/chat_notification.mp3': {
    length: 260,
    loudness: soft,
    voices: [marimba('E5 G5', { every: 90, decay: 140 })],
  },
  'audio/in_game_notification.mp3': {
    length: 560,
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
  'audio/coin_hit.mp3': { length: 110, loudness: quiet, voices: [bell('G6', { decay: 85 })] },
  'audio/celebration_coins_split.mp3': {
    length: 260,
    loudness: soft,
    voices: [bell('E6 G6 E6 G6', { every: 45, decay: 75 })],
  },
  'audio/celebration_streak_count.mp3': {
    length: 180,
    loudness: light,
    voices: [marimba('C5', { slideFrom: 'G4', decay: 120 })],
  },
  'audio/celebration_streak_pops.mp3': {
    length: 480,
    voices: [
      noise({ path: [1000, 4000], duration: 130, peak: 0.6, level: 0.7 }),
      marimba('G4 C5', { at: 120, every: 80, decay: 240 }),
    ],
  },
  'audio/point-hit.mp3': {
    length: 300,
    loudness: light,
    voices: [
      noise({ path: [600, 2500], duration: 160, peak: 0.7, level: 0.7 }),
      marimba('G4 C5', { at: 40, every: 60, decay: 170 }),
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
    voices: [
      bell('C6 D6 E6 G6 A6 C7', { every: 45, decay: 520 }),
      noise({ path: [4000, 8000], duration: 900, peak: 0.3, level: 0.1 }),
    ],
  },
  'audio/chest_down.mp3': {
    length: 260,
    voices: [
      thump('G4', 'C3', 140),
      marimba('C4', { decay: 110, level: 0.7 }),
      noise({ path: [900], decay: 18, level: 0.5 }),
    ],
  },
  'audio/gift_open.mp3': {
    length: 1400,
    voices: [
      wobble(400),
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
      marimba('C4 G4', { at: 700, chord: true, decay: 700, level: 0.8 }),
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
    voices: Array.from({ length: 18 }, (_, step) => [
      marimba(['C4', 'E4', 'A4', 'G4'][step % 4]!, { at: step * 200, decay: 130 }),
      noise({ at: step * 200 + 100, path: [3000], decay: 8, level: 0.22 }),
    ]).flat(),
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
    loudness: 1,
    voices: [
      marimba('G4', { decay: 150 }),
      marimba('G4', { at: 120, decay: 150 }),
      marimba('C5', { at: 240, decay: 300 }),
      marimba('E5', { at: 480, decay: 300 }),
      bell('C5 E5 G5', { at: 720, chord: true, decay: 1300, level: 1.3 }),
      marimba('C4 G4', { at: 720, chord: true, decay: 700, level: 0.8 }),
    ],
  },
};

/** A box that can hardly hold back: a rising tone that trembles eight times a second. */
function wobble(duration: number): Voice {
  const notes = ['C4', 'D4', 'E4', 'G4'];
  return (out, random) => {
    for (const [index, note] of notes.entries()) {
      const at = (index * duration) / notes.length;
      sine(note, { at, slideFrom: notes[Math.max(index - 1, 0)], slideTime: 60, decay: 150, level: 0.8 })(
        out,
        random,
      );
    }
  };
}
