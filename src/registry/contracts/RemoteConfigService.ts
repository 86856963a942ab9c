import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

export type ConfigUpdateType = 'event';

/** Settings that the operator can change without a new version of the app. Every read waits for the first load. */
export interface RemoteConfigService {
  getRemoteString(key: string): Promise<string>;
  getRemoteBool(key: string): Promise<boolean>;
  minAppVersion(): Promise<string>;
  ftueSkipEnabled(): Promise<boolean>;
  inspirationEnabled(options?: { refresh?: boolean }): Promise<boolean>;
  /** The last value, without waiting; undefined until it is first read. */
  readonly cachedFtueSkipEnabled: boolean | undefined;
  readonly cachedInspirationEnabled: boolean | undefined;
  readonly configUpdates: Observable<ConfigUpdateType>;
}
export const RemoteConfigService = serviceKey<RemoteConfigService>('RemoteConfigService');
