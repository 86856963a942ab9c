import type { SpotlightEntry, SpotlightItem } from '../records/SpotlightEntry';
import type { SpotlightService } from '../registry/contracts/SpotlightService';
import { Bloc } from '../state/Bloc';
import type { Reaction } from '../ui/pictures/reactionPicture';

/** Reasons to stay on the current drawing. */
export type Hold = 'finger' | 'popup' | 'reactions' | 'away' | 'picture';

export type SpotlightEvent =
  | { readonly type: 'StepSpotlightPage'; readonly by: 1 | -1 }
  | { readonly type: 'HoldPage'; readonly why: Hold; readonly isOn: boolean }
  | { readonly type: 'ReactToSpotlight'; readonly reaction: Reaction }
  | { readonly type: 'RemoveDrawing'; readonly id: string };

export interface SpotlightState {
  /** The oldest first; undefined while loading. */
  readonly items: readonly SpotlightItem[] | undefined;
  readonly index: number;
  readonly holds: readonly Hold[];
  /** The reaction that is animated over the drawing. */
  readonly reaction: Reaction | undefined;
  /** True after the last drawing. */
  readonly isOver: boolean;
}

export interface SpotlightOptions {
  readonly ownerId: string;
  /** The player who is watching. */
  readonly playerId: string;
  /** Starts at the first of this many newest drawings, or at the oldest one if 0. */
  readonly newest: number;
  readonly spotlight: SpotlightService;
  readonly onFailure: (message: string) => void;
}

/** Milliseconds until loading counts as failed. */
const loadTimeout = 10_000;
export const burstTime = 1500;

/** Shows the drawings of one player's Spotlight, one by one. */
export class SpotlightBloc extends Bloc<SpotlightEvent, SpotlightState> {
  private readonly seen = new Set<string>();

  constructor(private readonly options: SpotlightOptions) {
    super({ items: undefined, index: 0, holds: [], reaction: undefined, isOver: false });
    const { spotlight, ownerId } = options;
    this.resources.add(
      spotlight.liveSpotlightEntriesOf(ownerId).subscribe({
        next: (items) => this.take(items),
        error: () => this.giveUp(),
      }),
    );
    if (!this.state.items) this.resources.after(loadTimeout, () => this.giveUp());
  }

  get current(): SpotlightItem | undefined {
    return this.state.items?.[this.state.index];
  }

  protected handle(event: SpotlightEvent): void | Promise<void> {
    switch (event.type) {
      case 'StepSpotlightPage':
        return this.step(event.by);
      case 'HoldPage':
        return this.hold(event.why, event.isOn);
      case 'ReactToSpotlight':
        return this.react(event.reaction);
      case 'RemoveDrawing':
        return this.remove(event.id);
    }
  }

  /** Once drawings are shown, they keep their order and stay, even if they expire or are removed meanwhile. */
  private take(live: readonly SpotlightItem[]): void {
    if (this.state.items) {
      const items = this.state.items.map((item) => live.find(({ id }) => id === item.id) ?? item);
      this.emit({ ...this.state, items });
      return;
    }
    const items = [...live].sort(
      (one, other) => one.entry.addedAt.compare(other.entry.addedAt) || one.id.localeCompare(other.id),
    );
    const { newest } = this.options;
    const index = newest > 0 ? Math.max(0, items.length - newest) : 0;
    this.show(items, index);
  }

  private giveUp(): void {
    if (this.state.items || this.state.isOver) return;
    this.options.onFailure('Spotlight could not be opened.');
    this.emit({ ...this.state, isOver: true });
  }

  private show(items: readonly SpotlightItem[], index: number): void {
    this.emit({ ...this.state, items, index, isOver: index >= items.length });
    const item = items[index];
    if (!item || this.seen.has(item.id) || this.options.playerId in item.entry.viewers) return;
    this.seen.add(item.id);
    void this.options.spotlight.markSpotlightViewed(item.id);
  }

  private step(by: number): void {
    const { items = [], index } = this.state;
    if (index + by >= items.length) this.emit({ ...this.state, isOver: true });
    else if (index + by >= 0) this.show(items, index + by);
  }

  private hold(why: Hold, isOn: boolean): void {
    const others = this.state.holds.filter((hold) => hold !== why);
    this.emit({ ...this.state, holds: isOn ? [...others, why] : others });
  }

  /** The reaction belongs to the drawing that was shown when it was chosen. */
  private async react(reaction: Reaction): Promise<void> {
    const item = this.current;
    if (!item || this.state.reaction) return;
    const before = item.entry.viewers[this.options.playerId] ?? null;
    this.mark(item.id, reaction);
    this.emit({ ...this.state, reaction });
    this.resources.after(burstTime, () => {
      this.emit({ ...this.state, reaction: undefined });
      this.hold('reactions', false);
    });
    if (await this.options.spotlight.reactToSpotlight(item.id, reaction)) return;
    this.mark(item.id, before);
    if (!this.closed) this.options.onFailure('Your reaction could not be sent.');
  }

  private mark(id: string, reaction: string | null): void {
    const { playerId } = this.options;
    const items = this.state.items?.map((item) =>
      item.id === id ? { id, entry: withMark(item.entry, playerId, reaction) } : item,
    );
    this.emit({ ...this.state, items });
  }

  private async remove(id: string): Promise<void> {
    const items = (this.state.items ?? []).filter((item) => item.id !== id);
    this.show(items, this.state.index);
    if (!(await this.options.spotlight.deleteDrawingFromSpotlight(id))) {
      this.options.onFailure('Your drawing could not be removed from Spotlight.');
    }
  }
}

const withMark = (entry: SpotlightEntry, playerId: string, reaction: string | null): SpotlightEntry => ({
  ...entry,
  viewers: { ...entry.viewers, [playerId]: reaction },
});
