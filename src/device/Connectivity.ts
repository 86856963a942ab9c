import { Network } from '@capacitor/network';
import type { Release } from '../state/Disposer';

/** Calls `onChange` at once, and whenever the network connection changes. */
export function watchConnectivity(onChange: () => void): Release {
  void Network.getStatus().then(onChange, () => {});
  const handle = Network.addListener('networkStatusChange', onChange);
  return () => void handle.then((listener) => listener.remove());
}

/** Returns whether the address responds, with any status. Returns undefined after a timeout. */
export async function canReach(address: string): Promise<boolean | undefined> {
  const signal = AbortSignal.timeout(8000);
  try {
    await fetch(address, { method: 'HEAD', cache: 'no-store', signal });
    return true;
  } catch {
    return signal.aborted ? undefined : false;
  }
}
