import type { Platform } from '../Platform';
import { askProvider } from './askProvider';
import { attestation } from './attestation';
import { ShellMessages } from './ShellMessages';

/** In a phone's shell the phone's own services do what web pages may not. */
export const shellPlatform: Platform = {
  attestation,
  askProvider,
  openMessages: (_app, _settings, notices) => new ShellMessages(notices),
};
