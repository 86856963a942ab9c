import { defer, from, type Observable, of, switchMap } from 'rxjs';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { type GroupTurn, GroupTurns } from '../registry/contracts/GroupTurns';
import { hasService, service } from '../registry/services';
import { whenStill } from '../state/waits';

/** Loads the groups after the games, when home is idle. Emits once they are there: at once if they are loaded already. */
export const enterGroups = (): Observable<unknown> =>
  defer(() =>
    hasService(GroupTurns)
      ? of(undefined)
      : from(whenStill().then(() => service(FeatureLoader).open('groups'))),
  );

export const followGroupTurns = (): Observable<readonly GroupTurn[]> =>
  enterGroups().pipe(switchMap(() => service(GroupTurns).all));
