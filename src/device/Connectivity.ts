import { Network } from '@capacitor/network';
import type { Release } from '../state/Disposer';

/** Reports the connection now and whenever it changes. */
export function watchConnectivity(onChange: () => void): Release {
  void Network.getStatus().then(onChange, () => {});
  const handle = Network.addListener('networkStatusChange', onChange);
  return () => void handle.then((listener) => listener.remove());
}

/** Whether the look-up address answers at all; any answer will do. Undefined when none came in time. */
export async function canReach(address: string): Promise<boolean | undefined> {
  const signal = AbortSignal.timeout(8000);
  try {
    await fetch(address, { method: 'HEAD', cache: 'no-store', signal });
    return true;
  } catch {
    return signal.aborted ? undefined : false;
  }
}
