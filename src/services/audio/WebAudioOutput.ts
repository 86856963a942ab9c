import type { SoundName } from '../../registry/contracts/AudioService';
import { loadOnce } from '../../state/loadOnce';
import { whenStill } from '../../state/waits';
import type { SoundPlayer } from './GameAudio';

/** Seconds. A sound that is loaded later than this after its event would only confuse. */
const maxSoundDelay = 0.6;
/** Seconds of fade-out for a stopped sound, so that it doesn't click. */
const fade = 0.012;
const sampleRate = 44_100;
/** Events that start the audio output. Browsers allow a page to play sounds only from the later ones on. */
const gestures = ['pointerdown', 'pointerup', 'touchend', 'click', 'keydown'] as const;

/**
 * Milliseconds after the start of the last sound, longer than any of them. A running output uses the battery even
 * while silent.
 */
const suspendDelay = 8000;
/** Milliseconds in which the limiter surely gives out what it still holds of a stopped sound. */
const limiterTime = 50;
/**
 * Sounds of every turn, of news, and of celebrations whose pictures don't wait for them, which are loaded ahead. Others
 * are loaded when they are first played.
 */
const commonSounds: readonly SoundName[] = [
  'audio/button_sound.mp3',
  'audio/ftue_bubble_pops.mp3',
  'audio/battle_screen.mp3',
  'audio/tile_place.mp3',
  'audio/drawing_screen_pops.mp3',
  'audio/guess_correct_word.mp3',
  'audio/guess_wrong_word.mp3',
  'audio/sent_drawing.mp3',
  'audio/whoosh.mp3',
  'audio/celebration_text_pops.mp3',
  'audio/celebration_streak_pops.mp3',
  'audio/celebration_streak_count.mp3',
  'audio/celebration_coins_split.mp3',
  'audio/coin_hit.mp3',
  'audio/boost_hint.mp3',
  'audio/boost_bomb.mp3',
  'audio/shuffle_tiles.mp3',
  'audio/recall_tiles.mp3',
  'audio/in_game_notification.mp3',
  'audio/chat_notification.mp3',
  'audio/box_open.mp3',
  'audio/chest_down.mp3',
  'audio/gift_open.mp3',
  'audio/mystery_open.mp3',
  'audio/point-hit.mp3',
  'audio/point_blast.mp3',
  'audio/random_match.mp3',
  'audio/ftue_born_artist.mp3',
  'audio/magic_wand.mp3',
  'audio/big_celebration.mp3',
  'audio/reward_opt.mp3',
  'audio/canvas_earn.mp3',
];

interface OpenOutput {
  readonly context: AudioContext;
  readonly output: AudioNode;
  /** The sounds that are playing. */
  readonly sources: Set<AudioBufferSourceNode>;
}

interface DecodedSound {
  readonly buffer: AudioBuffer;
  /** Seconds of silence that the file format adds before the sound. */
  readonly lead: number;
}

function leadingSilence(buffer: AudioBuffer): number {
  // Not all of a long sound, which would hold up a slow phone.
  const samples = buffer.getChannelData(0).subarray(0, buffer.sampleRate / 2);
  let loudest = 0;
  for (const sample of samples) loudest = Math.max(loudest, Math.abs(sample));
  // The format also adds a faint hiss before a sharp beginning, which is skipped, too.
  const first = samples.findIndex((sample) => Math.abs(sample) > loudest / 100);
  return Math.max(first, 0) / buffer.sampleRate;
}

function createOutput(): OpenOutput {
  const context = new AudioContext({ latencyHint: 'interactive' });
  // Prevents distortion when many coins land at once.
  const limiter = new DynamicsCompressorNode(context, {
    threshold: -3,
    knee: 0,
    ratio: 20,
    attack: 0.001,
    release: 0.1,
  });
  limiter.connect(context.destination);
  return { context, output: limiter, sources: new Set() };
}

/** Plays decoded samples, so that sounds start at the moment of the touch. */
export class WebAudioOutput {
  private created: OpenOutput | undefined;
  private suspendTimer: ReturnType<typeof setTimeout> | undefined;

  /** The output starts with the first touch, and again if something like a phone call has stopped it. */
  constructor() {
    const onGesture = () => {
      if (this.created?.context.state !== 'running') this.open();
    };
    for (const gesture of gestures) {
      window.addEventListener(gesture, onGesture, { capture: true, passive: true });
    }
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.leave();
    });
    window.addEventListener('pointerdown', () => void this.loadCommonSounds(), { once: true, capture: true });
    setTimeout(() => void this.prepareFirstTouch(), 1000);
  }

  createPlayer(): SoundPlayer {
    return new WebAudioPlayer(
      () => this.open(),
      (sound) => this.load(sound),
    );
  }

  /**
   * Loads the sound of buttons early, so that the first touch can be heard. The other sounds are loaded after that touch.
   * Also creates the output: the browser stands still while it looks for the speakers, and the touched button with it.
   */
  private async prepareFirstTouch(): Promise<void> {
    await this.load('audio/button_sound.mp3').catch(() => {});
    await whenStill();
    if (this.created || typeof AudioContext === 'undefined') return;
    this.created = createOutput();
    // Starts by itself where sounds need no touch.
    this.suspend();
  }

  /** Also ends what is playing, or the rest would follow with the first sound after the player's return. */
  private leave(): void {
    for (const source of this.created?.sources ?? []) source.stop();
    this.suspendAfter(limiterTime);
  }

  private suspendAfter(milliseconds: number): void {
    clearTimeout(this.suspendTimer);
    this.suspendTimer = setTimeout(this.suspend, milliseconds);
  }

  private readonly suspend = () => void this.created?.context.suspend().catch(() => {});

  /**
   * Returns the running output, or undefined before the first touch, in a hidden page and where sound isn't
   * supported.
   */
  private open(): OpenOutput | undefined {
    const touched = navigator.userActivation?.hasBeenActive ?? true;
    if (document.hidden || !touched || typeof AudioContext === 'undefined') return undefined;
    this.created ??= createOutput();
    const { context } = this.created;
    if (context.state !== 'running') context.resume().catch(() => {});
    this.suspendAfter(suspendDelay);
    return this.created;
  }

  private readonly load = loadOnce(async (sound: SoundName): Promise<DecodedSound> => {
    const { soundAddress } = await import('./soundAddress');
    const response = await fetch(soundAddress(sound));
    if (!response.ok) throw new Error(`${sound} answered ${response.status}`);
    const bytes = await response.arrayBuffer();
    const buffer = await new OfflineAudioContext(1, 1, sampleRate).decodeAudioData(bytes);
    return { buffer, lead: leadingSilence(buffer) };
  });

  /** Loads one sound after the other, so that the game's own requests go first. */
  private async loadCommonSounds(): Promise<void> {
    for (const sound of commonSounds) await this.load(sound).catch(() => {});
  }
}

class WebAudioPlayer implements SoundPlayer {
  private request = 0;
  private playing: { readonly source: AudioBufferSourceNode; readonly volume: GainNode } | undefined;
  private waiting = false;

  constructor(
    private readonly open: () => OpenOutput | undefined,
    private readonly load: (sound: SoundName) => Promise<DecodedSound>,
  ) {}

  get idle(): boolean {
    return !this.playing && !this.waiting;
  }

  prepare(sound: SoundName): void {
    this.load(sound).catch(() => {});
  }

  play(sound: SoundName, speed: number): void {
    this.stop();
    const opened = this.open();
    if (!opened) return;
    const request = this.request;
    const asked = performance.now();
    this.waiting = true;
    Promise.all([this.load(sound), opened.context.resume()]).then(
      ([decoded]) => {
        if (request !== this.request) return;
        this.waiting = false;
        if (performance.now() - asked < maxSoundDelay * 1000) this.start(decoded, speed, opened);
      },
      (error) => {
        if (request === this.request) this.waiting = false;
        console.warn(`${sound} can't be played`, error);
      },
    );
  }

  stop(): void {
    this.request += 1;
    this.waiting = false;
    const { playing } = this;
    if (!playing) return;
    this.playing = undefined;
    const now = playing.source.context.currentTime;
    playing.volume.gain.setTargetAtTime(0, now, fade / 4);
    playing.source.stop(now + fade);
  }

  private start({ buffer, lead }: DecodedSound, speed: number, opened: OpenOutput): void {
    const { context, output, sources } = opened;
    const source = new AudioBufferSourceNode(context, { buffer, playbackRate: speed });
    const volume = new GainNode(context);
    source.connect(volume).connect(output);
    const playing = { source, volume };
    sources.add(source);
    source.onended = () => {
      sources.delete(source);
      volume.disconnect();
      if (this.playing === playing) this.playing = undefined;
    };
    this.playing = playing;
    source.start(0, lead);
  }
}
