import { newWordUsage, type WordUsage } from '../records/WordUsage';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';

type Change = (usage: WordUsage) => WordUsage;

/**
 * Holds the player's word history and saves it after each change. Until the stored history has been read, changes
 * stay in memory and nothing is written, so that a bad connection never deletes a player's history.
 */
export class WordUsageKeeper {
  usage = newWordUsage;
  private known = false;
  private pending: Change[] = [];
  private loading: Promise<void> | undefined;

  constructor(
    private readonly player: Pick<OwnPlayer, 'loadWordUsage' | 'saveWordUsage'>,
    /** Changes the history in memory after it was read. */
    private readonly afterLoad: Change,
  ) {}

  /** Reads the stored history, unless that has already succeeded. */
  load(): Promise<void> {
    if (this.known) return Promise.resolve();
    this.loading ??= this.read().finally(() => {
      this.loading = undefined;
    });
    return this.loading;
  }

  change(change: Change): Promise<void> {
    this.usage = change(this.usage);
    if (this.known) return this.save();
    this.pending.push(change);
    return this.load();
  }

  private async read(): Promise<void> {
    try {
      const stored = await this.player.loadWordUsage();
      const isNew = !stored || this.pending.length > 0;
      this.usage = this.pending.reduce(
        (usage, change) => change(usage),
        this.afterLoad(stored ?? newWordUsage),
      );
      this.pending = [];
      this.known = true;
      if (isNew) await this.save();
    } catch (error) {
      console.error("The player's word history could not be read", error);
    }
  }

  private async save(): Promise<void> {
    await this.player.saveWordUsage(this.usage);
  }
}
