/** Ends something that was started, such as a timer or a subscription. */
export type Release = () => void;

/** Collects everything that a screen, state holder or service opens, and closes it all exactly once, newest first. */
export class Disposer {
  private releases: Release[] = [];
  private done = false;

  get disposed(): boolean {
    return this.done;
  }

  /** Adds a function to run on disposal. Runs it at once if everything is closed already. */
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

  /** Starts a timer that is cancelled on disposal. */
  after(milliseconds: number, action: () => void): Release {
    const stop = () => clearTimeout(timer);
    const timer = setTimeout(() => {
      this.forget(stop);
      action();
    }, milliseconds);
    return this.add(stop);
  }

  /** Starts a repeating timer that is cancelled on disposal. */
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
