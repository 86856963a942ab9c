import type { SoundName } from '../../registry/contracts/AudioService';
import { Disposer, type Release } from '../../state/Disposer';
import { delayMilliseconds } from '../../state/waits';
import { playSound } from '../playSound';
import type { Motion } from './motions';
import { type PlayOptions, play, type Target } from './play';

/**
 * Runs a scene as a short script: `await scene.play(title, moves.pop); await scene.wait(200)`.
 * A step whose element is gone ends at once. When the screen closes the script goes no further,
 * and whoever waits for `run` learns it.
 */
export class Choreography {
  private readonly resources = new Disposer();
  private readonly end: Promise<false>;
  private resolveEnd!: (finished: false) => void;
  private hurried: Promise<void> | undefined;
  private hurry = () => {};

  constructor() {
    this.end = new Promise((resolve) => {
      this.resolveEnd = resolve;
    });
  }

  get closed(): boolean {
    return this.resources.disposed;
  }

  /** Returns whether the scene was played to its end. */
  run(script: (scene: this) => Promise<void>): Promise<boolean> {
    if (this.closed) return this.end;
    return Promise.race([script(this).then(() => true), this.end]);
  }

  /**
   * From here on a tap anywhere ends all pauses and moves, up to the next call. Call it before each thing that the
   * player wants to see even in a hurry.
   */
  hurryOnTap(): void {
    if (this.closed) return;
    if (!this.hurried) {
      const hurry = () => this.hurry();
      window.addEventListener('pointerdown', hurry);
      this.own(() => window.removeEventListener('pointerdown', hurry));
    }
    this.hurried = new Promise((resolve) => {
      this.hurry = resolve;
    });
  }

  /** Waits for anything else, such as an element's own `show()`. */
  async step<Value>(step: Promise<Value> | Value): Promise<Value> {
    const value = await step;
    return this.closed ? new Promise<never>(() => {}) : value;
  }

  play(target: Target, motion: Motion, options?: PlayOptions): Promise<void> {
    return this.step(this.orHurried(play(target, motion, options)));
  }

  wait(milliseconds: number): Promise<void> {
    return this.step(this.orHurried(delayMilliseconds(milliseconds)));
  }

  /** Does the same with each, the next one begun a while after the one before; resolves when all have ended. */
  async stagger<Item>(
    items: readonly Item[],
    milliseconds: number,
    start: (item: Item, index: number) => unknown,
  ): Promise<void> {
    const running = items.map(async (item, index) => {
      if (index > 0) await this.wait(index * milliseconds);
      await start(item, index);
    });
    await this.step(Promise.all(running));
  }

  sound(sound: SoundName, channel?: number): void {
    if (!this.closed) playSound(sound, channel);
  }

  /** For what the scene has started and must not outlast it, such as confetti. */
  own(release: Release): void {
    this.resources.add(release);
  }

  close(): void {
    this.resources.dispose();
    this.resolveEnd(false);
  }

  private orHurried(pause: Promise<void>): Promise<void> {
    return this.hurried ? Promise.race([pause, this.hurried]) : pause;
  }
}
