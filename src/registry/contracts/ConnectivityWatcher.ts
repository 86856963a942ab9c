import { serviceKey } from '../Registry';

export interface ConnectivityWatcher {
  /** Result of the last check. */
  readonly connected: boolean;
  checkInternet(): Promise<void>;
}
export const ConnectivityWatcher = serviceKey<ConnectivityWatcher>('ConnectivityWatcher');
