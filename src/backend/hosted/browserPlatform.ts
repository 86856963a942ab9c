import { ReCaptchaEnterpriseProvider } from 'firebase/app-check';
import { askProvider } from './askProvider';
import { HostedMessages } from './HostedMessages';
import type { Platform } from './Platform';

export const browserPlatform: Platform = {
  attestation: ({ attestationKey }) => new ReCaptchaEnterpriseProvider(attestationKey),
  askProvider,
  openMessages: (app, { messageKey }, notices) => new HostedMessages(app, messageKey, notices),
};
