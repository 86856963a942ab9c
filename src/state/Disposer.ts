/** Collects what a screen, holder or service opens, and closes it all, newest first, exactly once. */
export type Release = () => void;

export class Disposer {
  private releases: Release[] = [];
  private done = false;

  get disposed(): boolean {
    return this.done;
  }

  /** Owns the release; when everything is closed already, runs it at once. */
  add(release: Release | { unsubscribe(): void }): Release {
    const run = typeof release === 'function' ? release : () => release.unsubscribe();
    if (this.done) {
      run();
      return () => {};
    }
    this.releases.push(run);
    return () => {
      const index = this.releases.indexOf(run);
      if (index < 0) return;
      this.releases.splice(index, 1);
      run();
    };
  }

  /** A timer that ends with its owner. */
  after(milliseconds: number, action: () => void): Release {
    const stop = () => clearTimeout(timer);
    const timer = setTimeout(() => {
      this.forget(stop);
      action();
    }, milliseconds);
    return this.add(stop);
  }

  /** A repeating timer that ends with its owner. */
  every(milliseconds: number, action: () => void): Release {
    const timer = setInterval(action, milliseconds);
    return this.add(() => clearInterval(timer));
  }

  dispose(): void {
    if (this.done) return;
    this.done = true;
    const releases = this.releases.reverse();
    this.releases = [];
    for (const release of releases) {
      try {
        release();
      } catch (error) {
        console.error('A resource could not be released', error);
      }
    }
  }

  private forget(release: Release): void {
    const index = this.releases.indexOf(release);
    if (index >= 0) this.releases.splice(index, 1);
  }
}
