import type { SoundName } from '../../records/soundNames';
import { serviceKey } from '../Registry';

export type { SoundName } from '../../records/soundNames';

/** Plays the game's short sounds. Never fails: a sound that can't be played is skipped. */
export interface AudioService {
  readonly enabled: boolean;
  /**
   * Each channel plays one sound; a new one stops the last. Channel -1 takes any free channel, so that sounds may
   * overlap.
   */
  playSound(sound: SoundName, channel?: number): void;
  /** Plays after a delay, even if the screen that called it has closed. */
  playSoundAfter(milliseconds: number, sound: SoundName, channel?: number): void;
  stopSound(channel: number): void;
  /** Switches all sounds on or off. The setting is saved on the device. */
  setSoundEnabled(enabled: boolean): void;
}

export const AudioService = serviceKey<AudioService>('AudioService');
