import { auditTime, combineLatest, map, type Observable, tap } from 'rxjs';
import { unknownCohort } from '../../records/PlayerCohort';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { followSource } from '../followSource';
import { cardSources } from './cardSources';
import type { HomeCard } from './HomeCard';
import type { HomeCards } from './HomeCards';
import { type HomeCardPiles, orderHomeCards } from './orderHomeCards';

const sourceTimeout = 400;

/** Emits the sorted cards. Changes of one moment are combined into a single list. */
export function followHomeCards(memory: HomeCards): Observable<readonly HomeCard[]> {
  // Sorted for an unknown cohort first, another card would flash up in front.
  const cohorts = followSource(() => service(OwnPlayer).cohorts, unknownCohort, sourceTimeout);
  const found = combineLatest(
    cardSources.map((source) => followSource<HomeCardPiles>(source, {}, sourceTimeout)),
  );
  return combineLatest([found, cohorts, memory.used]).pipe(
    auditTime(0),
    map(([found, cohort, used]) => orderHomeCards(Object.assign({}, ...found), cohort, used)),
    tap((cards) => {
      memory.latest = cards;
    }),
  );
}
