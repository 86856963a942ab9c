import { AudioService, type SoundName } from '../registry/contracts/AudioService';
import { hasService, service } from '../registry/services';

/** Plays a sound if the audio service is loaded; the first screens appear before it is. */
export function playSound(sound: SoundName, channel?: number): void {
  if (hasService(AudioService)) service(AudioService).playSound(sound, channel);
}

export function stopSound(channel: number): void {
  if (hasService(AudioService)) service(AudioService).stopSound(channel);
}
