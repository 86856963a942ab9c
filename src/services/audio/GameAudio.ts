import type { AudioService, SoundName } from '../../registry/contracts/AudioService';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { Tunes } from './Tunes';

/** Plays one sound at a time. A new one stops the last. */
export interface SoundPlayer {
  readonly idle: boolean;
  /** Loads a sound that will be played soon. */
  prepare(sound: SoundName): void;
  /** Speed 2 sounds an octave higher. */
  play(sound: SoundName, speed: number): void;
  stop(): void;
}

const switchKey = 'audioEnable';

/** Assigns sounds to players by their channel. */
export class GameAudio implements AudioService {
  private readonly first: SoundPlayer;
  private readonly second: SoundPlayer;
  /** Further players for sounds that may overlap, created when needed. */
  private extra: SoundPlayer[] = [];
  private readonly tunes = new Tunes();
  private on: boolean;

  constructor(
    private readonly preferences: Pick<PreferenceStore, 'prefGetBool' | 'prefSetBool'>,
    private readonly createPlayer: () => SoundPlayer,
  ) {
    this.first = createPlayer();
    this.second = createPlayer();
    this.on = preferences.prefGetBool(switchKey) ?? true;
  }

  get enabled(): boolean {
    return this.on;
  }

  playSound(sound: SoundName, channel = 0): void {
    if (this.on) this.player(channel).play(sound, this.tunes.next(sound));
  }

  playSoundAfter(milliseconds: number, sound: SoundName, channel = 0): void {
    if (!this.on) return;
    this.first.prepare(sound);
    setTimeout(() => this.playSound(sound, channel), milliseconds);
  }

  stopSound(channel: number): void {
    (channel === 0 ? this.first : this.second).stop();
  }

  setSoundEnabled(enabled: boolean): void {
    this.on = enabled;
    void this.preferences.prefSetBool(switchKey, enabled);
  }

  private player(channel: number): SoundPlayer {
    if (channel === 0) return this.first;
    if (channel !== -1) return this.second;
    const idle = [this.first, this.second].find((player) => player.idle);
    if (idle) return idle;
    this.extra = this.extra.filter((player) => !player.idle);
    const player = this.createPlayer();
    this.extra.push(player);
    return player;
  }
}
