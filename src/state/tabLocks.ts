import type { Release } from './Disposer';

const heldHere = new Set<string>();

/** Returns undefined if this tab or another one holds the lock. Closing a tab releases its locks. */
export function takeTabLock(name: string): Promise<Release | undefined> {
  const locks = globalThis.navigator?.locks;
  if (locks) {
    return new Promise((resolve, reject) => {
      const hold = (lock: Lock | null) =>
        lock ? new Promise<void>((release) => resolve(release)) : resolve(undefined);
      locks.request(name, { ifAvailable: true }, hold).catch(reject);
    });
  }
  // Pages without HTTPS have no locks. There, only this tab's own locks are known.
  if (heldHere.has(name)) return Promise.resolve(undefined);
  heldHere.add(name);
  return Promise.resolve(() => void heldHere.delete(name));
}

/** Takes the lock, even from another tab. `onLost` runs when another tab takes it from this one. */
export function seizeTabLock(name: string, onLost: () => void): Release {
  let release: Release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  void globalThis.navigator?.locks?.request(name, { steal: true }, () => held).catch(onLost);
  return release;
}
