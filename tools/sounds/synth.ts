/** A small synthesizer: each voice adds its samples to those of a sound. */
export const sampleRate = 44_100;

export type Voice = (out: Float32Array, random: () => number) => void;

/** Times in milliseconds; `level` is relative to the other voices of the sound. */
export interface Playing {
  readonly at?: number;
  /** Time from one note to the next. */
  readonly every?: number;
  readonly decay?: number;
  readonly level?: number;
  /** True to play all notes at once. */
  readonly chord?: boolean;
  /** Each note slides up (or down) from this note. */
  readonly slideFrom?: string;
  readonly slideTime?: number;
  /** Share of its pitch by which each note falls while it rings out. */
  readonly sag?: number;
}

const steps: Readonly<Record<string, number>> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

export function frequency(note: string): number {
  const step = steps[note[0]!];
  const octave = Number(note.slice(1));
  if (step === undefined || !Number.isInteger(octave)) throw new Error(`Unknown note ${note}`);
  return 440 * 2 ** ((step - 9) / 12 + octave - 4);
}

/** One partial of an instrument: a multiple of the pitch with its own decay. */
interface Partial {
  readonly ratio: number;
  readonly level: number;
  /** Decay relative to that of the note. */
  readonly decay: number;
}

interface Instrument {
  readonly partials: readonly Partial[];
  readonly attack: number;
  readonly decay: number;
  /** Loudness of the mallet's knock, as a share of the tone. */
  readonly knock?: number;
}

const marimbaTone: Instrument = {
  partials: [
    { ratio: 1, level: 1, decay: 1 },
    { ratio: 4, level: 0.28, decay: 0.4 },
    { ratio: 9.9, level: 0.07, decay: 0.15 },
  ],
  attack: 3,
  decay: 320,
  knock: 0.2,
};

/** A short bar of hard wood: brighter than the marimba, so that small speakers can play it. */
const woodTone: Instrument = {
  partials: [
    { ratio: 1, level: 1, decay: 1 },
    { ratio: 3, level: 0.35, decay: 0.5 },
    { ratio: 6.1, level: 0.1, decay: 0.2 },
  ],
  attack: 1.5,
  decay: 160,
  knock: 0.3,
};

const bellTone: Instrument = {
  partials: [
    // Two partials that hardly differ: the tone swells and fades while it rings out.
    { ratio: 1, level: 0.68, decay: 1 },
    { ratio: 1.0025, level: 0.14, decay: 1 },
    { ratio: 2.76, level: 0.25, decay: 0.4 },
    { ratio: 5.4, level: 0.09, decay: 0.2 },
  ],
  attack: 2,
  decay: 900,
};

/** A triangle wave under a soft filter: odd partials that die away quickly. */
const pluckTone: Instrument = {
  partials: [1, 3, 5, 7].map((ratio, index) => ({
    ratio,
    level: ((index % 2 ? -1 : 1) * 0.9 ** index) / ratio ** 2,
    decay: 1 / (1 + index * 0.6),
  })),
  attack: 5,
  decay: 260,
};

const sineTone: Instrument = { partials: [{ ratio: 1, level: 1, decay: 1 }], attack: 4, decay: 120 };

const samples = (milliseconds: number) => Math.round((milliseconds * sampleRate) / 1000);

function play(instrument: Instrument, notes: string, playing: Playing): Voice {
  const { at = 0, every = 0, chord = false, level = 1, decay = instrument.decay } = playing;
  return (out, random) => {
    for (const [index, note] of notes.split(' ').entries()) {
      const pitch = frequency(note);
      const start = samples(at + (chord ? index * 4 : index * every));
      const slideFrom = playing.slideFrom ? frequency(playing.slideFrom) : pitch;
      const slide = samples(playing.slideTime ?? 60);
      const attack = samples(instrument.attack);
      const length = Math.min(samples(decay * 2.2), out.length - start);
      const tone = level / (chord ? Math.sqrt(notes.split(' ').length) : 1);
      const fades = instrument.partials.map((partial) => Math.exp(-4 / samples(decay * partial.decay)));
      const amplitudes = instrument.partials.map((partial) => partial.level * tone);
      let phase = 0;
      for (let i = 0; i < length; i++) {
        const way = playing.slideFrom ? Math.min(i / slide, 1) : 1;
        const sag = playing.sag ? 1 - playing.sag * Math.min(i / samples(decay), 1) : 1;
        phase += (2 * Math.PI * slideFrom * (pitch / slideFrom) ** way * sag) / sampleRate;
        const rise = i < attack ? 0.5 - 0.5 * Math.cos((Math.PI * i) / attack) : 1;
        let sample = 0;
        for (const [n, partial] of instrument.partials.entries()) {
          sample += amplitudes[n]! * Math.sin(phase * partial.ratio);
          amplitudes[n]! *= fades[n]!;
        }
        out[start + i]! += sample * rise;
      }
      if (instrument.knock) {
        noise({
          at: (start * 1000) / sampleRate,
          path: [Math.max(pitch * 2.5, 2400)],
          width: 0.9,
          decay: 7,
          level: instrument.knock * tone,
        })(out, random);
      }
    }
  };
}

export const marimba = (notes: string, playing: Playing = {}) => play(marimbaTone, notes, playing);
export const wood = (notes: string, playing: Playing = {}) => play(woodTone, notes, playing);
export const bell = (notes: string, playing: Playing = {}) => play(bellTone, notes, playing);
export const pluck = (notes: string, playing: Playing = {}) => play(pluckTone, notes, playing);
export const sine = (notes: string, playing: Playing = {}) => play(sineTone, notes, playing);

/** A soft blow: a tone that falls from one pitch to another. */
export function thump(
  from: string,
  to: string,
  duration: number,
  { at = 0, level = 1 }: Playing = {},
): Voice {
  return (out) => {
    const start = samples(at);
    const fall = samples(duration);
    const attack = samples(2);
    const [high, low] = [frequency(from), frequency(to)];
    let phase = 0;
    const length = fall * 1.6;
    for (let i = 0; i < length && start + i < out.length; i++) {
      phase += (2 * Math.PI * high * (low / high) ** Math.min(i / fall, 1)) / sampleRate;
      const triangle = Math.sin(phase) - Math.sin(3 * phase) / 9 + Math.sin(5 * phase) / 25;
      const fade = Math.exp((-4 * i) / length) * (1 - i / length);
      out[start + i]! += level * triangle * Math.min(i / attack, 1) * fade;
    }
  };
}

interface Noise {
  readonly at?: number;
  /** Centre frequencies in Hz through which the sound passes, evenly over its duration. */
  readonly path: readonly number[];
  /** Without a duration the noise starts at once and fades by `decay`. */
  readonly duration?: number;
  readonly decay?: number;
  /** Time of the greatest loudness, as a share of the duration. */
  readonly peak?: number;
  /** Width of the frequency band. Small values sound like a whistle. */
  readonly width?: number;
  readonly level?: number;
}

/** Filtered noise: brushes, clicks, air. */
export function noise({
  at = 0,
  path,
  duration,
  decay = 20,
  peak = 0.5,
  width = 0.7,
  level = 1,
}: Noise): Voice {
  return (out, random) => {
    const start = samples(at);
    const length = samples(duration ?? decay * 1.6);
    const stages = [
      { low: 0, band: 0 },
      { low: 0, band: 0 },
    ];
    for (let i = 0; i < length && start + i < out.length; i++) {
      const part = i / length;
      const place = part * (path.length - 1);
      const from = path[Math.floor(place)]!;
      const to = path[Math.min(Math.floor(place) + 1, path.length - 1)]!;
      const middle = from * (to / from) ** (place % 1);
      const tune = 2 * Math.sin(Math.PI * Math.min(middle / sampleRate, 0.16));
      let sample = random() * 2 - 1;
      for (const stage of stages) {
        stage.band += tune * (sample - stage.low - width * stage.band);
        stage.low += tune * stage.band;
        sample = stage.band * width;
      }
      // Compensates for narrow and low bands, which let little of the noise through.
      const evenness = Math.sqrt(sampleRate / (middle * width)) * 0.4;
      const swell = part < peak ? part / peak : (1 - part) / (1 - peak);
      const loudness = duration
        ? Math.sin((Math.PI / 2) * swell) ** 2
        : Math.exp((-4 * i) / samples(decay)) * Math.min(i / samples(1), 1);
      out[start + i]! += level * sample * evenness * loudness;
    }
  };
}

/** Adds a little reverb to longer sounds, which would otherwise sound dry. */
export function addRoom(out: Float32Array, share: number): void {
  const wet = new Float32Array(out.length);
  for (const [delay, feedback] of [
    [1557, 0.72],
    [1617, 0.71],
    [1491, 0.73],
    [1277, 0.75],
  ] as const) {
    const line = new Float32Array(delay);
    let damped = 0;
    for (let i = 0; i < out.length; i++) {
      const place = i % delay;
      const echo = line[place]!;
      damped += (echo - damped) * 0.55;
      line[place] = out[i]! + damped * feedback;
      wet[i]! += echo / 4;
    }
  }
  for (const delay of [225, 556, 441]) {
    const line = new Float32Array(delay);
    for (let i = 0; i < wet.length; i++) {
      const place = i % delay;
      const echo = line[place]!;
      line[place] = wet[i]! + echo * 0.5;
      wet[i] = echo - wet[i]! * 0.5;
    }
  }
  for (let i = 0; i < out.length; i++) out[i]! += wet[i]! * share;
}

/** Returns the same noise each time, so that a sound made again gives the same file. */
export function seededRandom(seed: string): () => number {
  let state = [...seed].reduce(
    (hash, letter) => Math.imul(hash ^ letter.charCodeAt(0), 16_777_619),
    2_166_136_261,
  );
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
