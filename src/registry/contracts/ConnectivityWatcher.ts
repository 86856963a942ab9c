import { serviceKey } from '../Registry';

export interface ConnectivityWatcher {
  /** What the last check found. */
  readonly connected: boolean;
  checkInternet(): Promise<void>;
}
export const ConnectivityWatcher = serviceKey<ConnectivityWatcher>('ConnectivityWatcher');
