import type { SoundName } from '../../records/soundNames';
import { serviceKey } from '../Registry';

export type { SoundName } from '../../records/soundNames';

/** Plays the game's short sounds. A sound that can't be played is never an error. */
export interface AudioService {
  readonly enabled: boolean;
  /**
   * Channel 0 and every other number each cut off what they are playing;
   * -1 takes whichever is free, so that sounds may overlap.
   */
  playSound(sound: SoundName, channel?: number): void;
  /** Plays later, even when the screen that asked for it has closed. */
  playSoundAfter(milliseconds: number, sound: SoundName, channel?: number): void;
  /** Ends what a channel is playing. */
  stopSound(channel: number): void;
  /** The player's switch; kept for the next start. */
  setSoundEnabled(enabled: boolean): void;
}

export const AudioService = serviceKey<AudioService>('AudioService');
