import type { Observable } from 'rxjs';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { service } from '../registry/services';
import type { GroupTurn } from '../services/groups/groupTurns';
import { whenStill } from '../state/waits';

/** Loads the groups after the games, when home is idle. */
export async function enterGroups(): Promise<Observable<readonly GroupTurn[]>> {
  await whenStill();
  const [{ groupTurns }] = await Promise.all([
    import('../services/groups/groupTurns'),
    service(FeatureLoader).open('groups'),
  ]);
  return groupTurns();
}
