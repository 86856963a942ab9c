import {
  auditTime,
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
import { service } from '../../registry/services';
import { type CardSource, cardSources } from './cardSources';
import type { HomeCard } from './HomeCard';
import type { HomeCards } from './HomeCards';
import { type HomeCardPiles, orderHomeCards } from './orderHomeCards';

const sourceTimeout = 400;

/** What home suggests to the player: one list for all that changes in a moment. */
export function followHomeCards(memory: HomeCards): Observable<readonly HomeCard[]> {
  const cohorts = service(OwnPlayer).cohorts.pipe(
    catchError(() => of(unknownCohort)),
    startWith(unknownCohort),
  );
  return combineLatest([combineLatest(cardSources.map(answering)), cohorts, memory.used]).pipe(
    auditTime(0),
    map(([found, cohort, used]) => orderHomeCards(Object.assign({}, ...found), cohort, used)),
    tap((cards) => {
      memory.latest = cards;
    }),
  );
}

/** The others don't wait long for one source; one that fails has no cards. */
function answering(source: CardSource): Observable<HomeCardPiles> {
  const answers = defer(source).pipe(
    catchError((error: unknown) => {
      console.error('Home cannot follow everything', error);
      return of({});
    }),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  const nothingYet = timer(sourceTimeout).pipe(
    map(() => ({})),
    takeUntil(answers),
  );
  return merge(answers, nothingYet);
}
