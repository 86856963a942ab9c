import type { SoundName } from '../../registry/contracts/AudioService';
import { Disposer, type Release } from '../../state/Disposer';
import { listen } from '../../state/listen';
import { delayMilliseconds } from '../../state/waits';
import { playSound } from '../playSound';
import type { Motion } from './motions';
import { type PlayOptions, play, type Target } from './play';

/**
 * Runs a scene as a short script: `await scene.play(title, motions.pop); await scene.wait(200)`. A step whose element
 * is gone ends at once. When the screen closes, the script stops at its current step and `run` resolves to false.
 */
export class Choreography {
  private readonly resources = new Disposer();
  private readonly end: Promise<false>;
  private resolveEnd!: (finished: false) => void;
  private hurried: Promise<void> | undefined;
  private hurry = () => {};

  /** `whenSeen` resolves once the player sees the scene, which stands still until then. */
  constructor(private readonly whenSeen: () => Promise<unknown> = async () => {}) {
    this.end = new Promise((resolve) => {
      this.resolveEnd = resolve;
    });
  }

  get closed(): boolean {
    return this.resources.disposed;
  }

  /** Returns true if the scene was played to its end. */
  run(script: (scene: this) => Promise<void>): Promise<boolean> {
    if (this.closed) return this.end;
    return Promise.race([script(this).then(() => true), this.end]);
  }

  /**
   * Lets a tap anywhere skip all pauses and motions up to the next call. Call it before each part that the player
   * should see even in a hurry.
   */
  hurryOnTap(): void {
    if (this.closed) return;
    if (!this.hurried) {
      this.own(listen(window, { pointerdown: () => this.hurry() }));
    }
    this.hurried = new Promise((resolve) => {
      this.hurry = resolve;
    });
  }

  /** Waits for any other promise, such as an element's own `show()`. */
  async step<Value>(step: Promise<Value> | Value): Promise<Value> {
    const value = await step;
    await this.whenSeen();
    return this.closed ? new Promise<never>(() => {}) : value;
  }

  /** Waits for an element that moves by itself. Unlike in `step`, a tap can skip that. */
  motion(moving: Promise<void> | undefined): Promise<void> {
    return this.step(this.orHurried(moving ?? Promise.resolve()));
  }

  play(target: Target, motion: Motion, options?: PlayOptions): Promise<void> {
    return this.step(this.orHurried(play(target, motion, options)));
  }

  wait(milliseconds: number): Promise<void> {
    return this.step(this.orHurried(delayMilliseconds(milliseconds)));
  }

  /** Starts an action for each item, with a pause between the starts; resolves when all have ended. */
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

  /** Registers a cleanup for the end of the scene, e.g. for confetti that it has started. */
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
