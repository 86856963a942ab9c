import { ReCaptchaEnterpriseProvider } from 'firebase/app-check';
import { browserLocalPersistence, indexedDBLocalPersistence } from 'firebase/auth';
import { askProvider } from './askProvider';
import { HostedMessages } from './HostedMessages';
import type { Platform } from './Platform';

export const browserPlatform: Platform = {
  signInPlaces: [indexedDBLocalPersistence, browserLocalPersistence],
  attestation: ({ attestationKey }) => new ReCaptchaEnterpriseProvider(attestationKey),
  askProvider,
  openMessages: (app, { messageKey }, notices) => new HostedMessages(app, messageKey, notices),
};
