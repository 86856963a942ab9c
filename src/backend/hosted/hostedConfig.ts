import {
  activate,
  fetchConfig,
  getAll,
  getString,
  onConfigUpdate,
  type RemoteConfig,
} from 'firebase/remote-config';
import { Observable } from 'rxjs';
import type { Config } from '../Backend';
import { BackendError } from '../BackendError';
import { withTranslatedErrors } from './hostedError';

export const hostedConfig = (config: RemoteConfig): Config => ({
  setDefaults: (values) => {
    config.defaultConfig = { ...values };
  },
  fetch: async ({ timeout = 20_000, minimumInterval = 0 } = {}) => {
    // The project's package would also raise an error that nobody can catch, so it would be reported as a crash.
    if (globalThis.navigator?.onLine === false) throw new BackendError('unavailable', 'The phone is offline');
    config.settings = { fetchTimeoutMillis: timeout, minimumFetchIntervalMillis: minimumInterval };
    await withTranslatedErrors(fetchConfig(config));
  },
  activate: () => withTranslatedErrors(activate(config)),
  keys: () => Object.keys(getAll(config)),
  getText: (key) => getString(config, key),
  updates: new Observable((observer) =>
    onConfigUpdate(config, {
      next: (update) => observer.next([...update.getUpdatedKeys()]),
      error: (error) => console.warn('Changes of the configuration cannot be followed', error),
      complete: () => observer.complete(),
    }),
  ),
});
