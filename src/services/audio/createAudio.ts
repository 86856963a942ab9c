import type { AudioService } from '../../registry/contracts/AudioService';
import type { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { GameAudio } from './GameAudio';
import { WebAudioOutput } from './WebAudioOutput';

export function createAudio(preferences: PreferenceStore): AudioService {
  const output = new WebAudioOutput();
  return new GameAudio(preferences, () => output.createPlayer());
}
