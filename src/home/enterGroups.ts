import type { Observable } from 'rxjs';
import { Rooms } from '../registry/contracts/Rooms';
import { service } from '../registry/services';
import type { GroupTurn } from '../services/groups/groupTurns';
import { whenStill } from '../state/waits';

/** The groups come when the games are there and nothing else is to be done. */
export async function enterGroups(): Promise<Observable<readonly GroupTurn[]>> {
  await whenStill();
  const [{ groupTurns }] = await Promise.all([
    import('../services/groups/groupTurns'),
    service(Rooms).open('groups'),
  ]);
  return groupTurns();
}
