/** For work that nobody waits for: when it fails, on a full disk for example, everything else goes on. */
export function attempt(name: string, work: () => void): void {
  try {
    work();
  } catch (error) {
    console.error(`${name} failed`, error);
  }
}
