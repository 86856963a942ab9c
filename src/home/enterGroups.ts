import { catchError, defer, from, type Observable, of, switchMap, timer } from 'rxjs';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { type GroupTurn, GroupTurns } from '../registry/contracts/GroupTurns';
import { hasService, service } from '../registry/services';
import { whenStill } from '../state/waits';

/** Milliseconds between tries to load the groups while there is no connection. */
const retryPause = 5000;

/** Loads the groups after the games, when home is idle. Emits once they are there: at once if they are loaded already. */
export const enterGroups = (): Observable<unknown> =>
  defer(() =>
    hasService(GroupTurns)
      ? of(undefined)
      : from(whenStill().then(() => service(FeatureLoader).open('groups'))),
  ).pipe(catchError((_, again) => timer(retryPause).pipe(switchMap(() => again))));

export const followGroupTurns = (): Observable<readonly GroupTurn[]> =>
  enterGroups().pipe(switchMap(() => service(GroupTurns).all));
