import type { Observable } from 'rxjs';
import { serviceKey } from '../Registry';

export type ConfigUpdateType = 'event';

/** Values that the operator can change without a new version. Every read waits for the first load. */
export interface RemoteConfigService {
  getRemoteString(key: string): Promise<string>;
  getRemoteBool(key: string): Promise<boolean>;
  minAppVersion(): Promise<string>;
  ftueSkipEnabled(): Promise<boolean>;
  inspirationEnabled(options?: { refresh?: boolean }): Promise<boolean>;
  /** What is known without waiting; undefined until first read. */
  readonly cachedFtueSkipEnabled: boolean | undefined;
  readonly cachedInspirationEnabled: boolean | undefined;
  readonly configUpdates: Observable<ConfigUpdateType>;
}
export const RemoteConfigService = serviceKey<RemoteConfigService>('RemoteConfigService');
