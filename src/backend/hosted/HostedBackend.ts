import { getAnalytics, isSupported } from 'firebase/analytics';
import { deleteApp, initializeApp } from 'firebase/app';
import { initializeAppCheck } from 'firebase/app-check';
import { initializeAuth } from 'firebase/auth';
import { getDatabase } from 'firebase/database';
import {
  initializeFirestore,
  memoryLocalCache,
  persistentLocalCache,
  persistentMultipleTabManager,
} from 'firebase/firestore';
import { getFunctions, httpsCallable } from 'firebase/functions';
import { getRemoteConfig } from 'firebase/remote-config';
import { getStorage } from 'firebase/storage';
import { filter, firstValueFrom } from 'rxjs';
import type { Backend, SystemNotifications } from '../Backend';
import { rulesVersion } from '../shared/protocol';
import type { KeyValueStorage } from '../storage';
import { HostedAccounts } from './HostedAccounts';
import { HostedPresence } from './HostedPresence';
import { hostedConfig } from './hostedConfig';
import { hostedEventLog } from './hostedEventLog';
import { hostedFiles } from './hostedFiles';
import type { HostedSettings } from './hostedSettings';
import { type HostedConnection, openHostedConnection } from './openHostedConnection';
import type { Platform } from './Platform';

export interface HostedBackendOptions {
  readonly settings: HostedSettings;
  readonly platform: Platform;
  readonly storage: KeyValueStorage;
  readonly notices?: SystemNotifications;
  /** Distinguishes several phones in one process. */
  readonly name?: string;
}

/** Connects the game to a hosted project. Resolves as soon as the signed-in user is known. */
export async function connectHostedBackend(options: HostedBackendOptions): Promise<Backend> {
  const { settings, platform, storage, notices, name } = options;
  const app = initializeApp(
    {
      projectId: settings.project,
      apiKey: settings.apiKey,
      appId: settings.app,
      databaseURL: settings.database,
      storageBucket: settings.bucket,
      ...(settings.sender && { messagingSenderId: settings.sender }),
      ...(settings.measurement && { measurementId: settings.measurement }),
    },
    name,
  );
  if (settings.attestationKey) {
    initializeAppCheck(app, { provider: platform.attestation(settings), isTokenAutoRefreshEnabled: true });
  }
  const auth = initializeAuth(app, { persistence: platform.signInPlaces });
  await auth.authStateReady();
  const store = initializeFirestore(app, {
    // Tabs share the cache and one connection.
    localCache: globalThis.indexedDB
      ? persistentLocalCache({ tabManager: persistentMultipleTabManager() })
      : memoryLocalCache(),
  });
  const analytics = isSupported().then((supported) =>
    supported && settings.measurement ? getAnalytics(app) : undefined,
  );
  const accounts: HostedAccounts = new HostedAccounts({
    auth,
    storage,
    askProvider: (provider) => platform.askProvider(provider, settings),
    settled: () => connection.settled(),
  });
  const functions = getFunctions(app, settings.region);
  const play = httpsCallable<object, string[]>(functions, 'play', { timeout: 60_000 });
  const crashed = httpsCallable(functions, 'report');
  const connection: HostedConnection = openHostedConnection({
    accounts,
    storage,
    store,
    send: async (requests, isAgain) => (await play({ version: rulesVersion, requests, isAgain })).data,
  });
  return {
    accounts,
    documents: connection.documents,
    presence: new HostedPresence(getDatabase(app), storage),
    functions: connection.functions,
    files: hostedFiles(getStorage(app), settings.bucket, functions),
    config: hostedConfig(getRemoteConfig(app)),
    messages: platform.openMessages(app, settings, notices),
    eventLog: hostedEventLog(analytics, async (text) => {
      // The project accepts reports only from signed-in players.
      await firstValueFrom(accounts.users.pipe(filter(({ uid }) => uid !== '')));
      await crashed({ text });
    }),
    close: () => {
      connection.close();
      void deleteApp(app);
    },
  };
}
