import { firstValueFrom, timeout } from 'rxjs';
import { joiningLevel } from '../../data/groups/groupLimits';
import { FeatureLoader } from '../../registry/contracts/FeatureLoader';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { lookAround, type Show } from './HomePopup';

const wasShown = 'groupUnlockShown';
const groupsTimeout = 5000;

/** Introduces groups once, when the player's level allows joining. */
export async function groupUnlock(): Promise<Show | undefined> {
  const preferences = service(PreferenceStore);
  const { level = 0 } = service(OwnPlayer).currentPlayer.user;
  if (level < joiningLevel || preferences.prefGetBool(wasShown)) return undefined;
  const [{ showGroupUnlockPopup }] = await Promise.all([
    import('../../groups/membership/GroupUnlockPopup'),
    service(FeatureLoader).open('groups'),
  ]);
  const own = await firstValueFrom(service(GroupsService).playerGroups.pipe(timeout(groupsTimeout)));
  if (own.length > 0) {
    // The player plays in groups already, on another phone or from before the browser deleted what it had stored.
    void preferences.prefSetBool(wasShown, true);
    return undefined;
  }
  const finder = service(GroupFinder);
  await finder.refreshRecommendedGroups();
  const groups = await firstValueFrom(finder.recommendedGroups.pipe(timeout(groupsTimeout)));
  if (groups.length === 0) return undefined;
  await delayMilliseconds(lookAround);
  return () => {
    void preferences.prefSetBool(wasShown, true);
    showGroupUnlockPopup(groups);
  };
}
