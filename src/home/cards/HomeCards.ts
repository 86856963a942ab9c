import {
  asapScheduler,
  auditTime,
  BehaviorSubject,
  catchError,
  combineLatest,
  defer,
  map,
  merge,
  type Observable,
  of,
  shareReplay,
  startWith,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { unknownCohort } from '../../records/PlayerCohort';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { serviceKey } from '../../registry/Registry';
import { service } from '../../registry/services';
import { type CardSource, cardSources } from './cardSources';
import type { HomeCard } from './HomeCard';
import { type HomeCardPiles, orderHomeCards, type Pile } from './orderHomeCards';

const patience = 400;

/** What home suggests to the player. Which cards were used is known until they sign out. */
export class HomeCards {
  /** Until it is known what suits the player. */
  latest: readonly HomeCard[] = [{ kind: 'randomMatch' }];
  private readonly used = new BehaviorSubject<ReadonlySet<Pile>>(new Set());

  /** The latest cards first; one list for all that changes in a moment. Nobody is followed while nobody looks. */
  readonly cards: Observable<readonly HomeCard[]> = defer(() =>
    combineLatest([
      combineLatest(cardSources.map(answering)),
      service(OwnPlayer).cohorts.pipe(
        catchError(() => of(unknownCohort)),
        startWith(unknownCohort),
      ),
      this.used,
    ]),
  ).pipe(
    auditTime(0, asapScheduler),
    map(([found, cohort, used]) => orderHomeCards(Object.assign({}, ...found), cohort, used)),
    tap((cards) => {
      this.latest = cards;
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** The player has followed a card: it makes room for the others. */
  use(pile: Pile): void {
    this.used.next(new Set([...this.used.value, pile]));
  }
}
export const HomeCardsKey = serviceKey<HomeCards>('HomeCards');

/** The others don't wait long for one source; one that fails has no cards. */
function answering(source: CardSource): Observable<HomeCardPiles> {
  const answers = defer(source).pipe(
    catchError((error: unknown) => {
      console.error('Home cannot follow everything', error);
      return of({});
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  const nothingYet = timer(patience).pipe(
    map(() => ({})),
    takeUntil(answers),
  );
  return merge(answers, nothingYet);
}
