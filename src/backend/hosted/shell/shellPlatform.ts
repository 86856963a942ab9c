import type { Platform } from '../Platform';
import { askProvider } from './askProvider';
import { attestation } from './attestation';
import { ShellMessages } from './ShellMessages';

/** Uses the phone's own services, for builds that run as an app. */
export const shellPlatform: Platform = {
  attestation,
  askProvider,
  openMessages: (_app, _settings, notices) => new ShellMessages(notices),
};
