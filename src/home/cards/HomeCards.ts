import { BehaviorSubject } from 'rxjs';
import { serviceKey } from '../../registry/Registry';
import type { HomeCard } from './HomeCard';
import type { Pile } from './orderHomeCards';

/** What home remembers of its cards until the player signs out. */
export class HomeCards {
  /** What was shown last: it stands there again at once when the player comes back. */
  latest: readonly HomeCard[] = [{ kind: 'randomMatch' }];
  readonly used = new BehaviorSubject<ReadonlySet<Pile>>(new Set());

  /** The player has followed a card: it makes room for the others. */
  use(pile: Pile): void {
    this.used.next(new Set([...this.used.value, pile]));
  }
}
export const HomeCardsKey = serviceKey<HomeCards>('HomeCards');
