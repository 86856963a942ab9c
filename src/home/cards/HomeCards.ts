import { BehaviorSubject } from 'rxjs';
import { serviceKey } from '../../registry/Registry';
import type { HomeCard } from './HomeCard';
import type { UsablePile } from './orderHomeCards';

/** These stay where they are until the cards are ordered for another reason. */
const lazyPiles: ReadonlySet<UsablePile> = new Set(['invite', 'notifications']);

/** What home remembers of its cards until the player signs out. */
export class HomeCards {
  private readonly usedPiles = new Set<UsablePile>();
  private readonly uses = new BehaviorSubject<ReadonlySet<UsablePile>>(this.usedPiles);
  /** What was shown last: it stands there again at once when the player comes back. */
  latest: readonly HomeCard[] = [{ kind: 'randomMatch' }];
  readonly used = this.uses.asObservable();

  /** The player has followed a card: it makes room for the others. */
  use(pile: UsablePile): void {
    this.usedPiles.add(pile);
    if (!lazyPiles.has(pile)) this.uses.next(this.usedPiles);
  }
}
export const HomeCardsKey = serviceKey<HomeCards>('HomeCards');
