import { BehaviorSubject } from 'rxjs';
import { serviceKey } from '../../registry/Registry';
import type { HomeCard } from './HomeCard';
import type { UsablePile } from './orderHomeCards';

/** A tap on these cards doesn't move them at once, but only when the cards are sorted for another reason. */
const lazyPiles: ReadonlySet<UsablePile> = new Set(['invite', 'notifications']);

/** Home's cards and which of them were used, until the player signs out. */
export class HomeCards {
  private readonly usedPiles = new Set<UsablePile>();
  private readonly uses = new BehaviorSubject<ReadonlySet<UsablePile>>(this.usedPiles);
  /** The cards that were shown last. Home starts with them when the player comes back. */
  latest: readonly HomeCard[] = [{ kind: 'randomMatch' }];
  readonly used = this.uses.asObservable();

  /** Called when the player has tapped a card, which then moves to the end or disappears. */
  use(pile: UsablePile): void {
    this.usedPiles.add(pile);
    if (!lazyPiles.has(pile)) this.uses.next(this.usedPiles);
  }
}
export const HomeCardsKey = serviceKey<HomeCards>('HomeCards');
