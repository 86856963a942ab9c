import { filter, firstValueFrom, map, timeout } from 'rxjs';
import { isDrawing, turnOf } from '../../data/groups/canvasRules';
import type { Group } from '../../records/groups/Group';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';
import { unsentWord } from '../turns/unsentDrawing';

const turnTimeout = 10_000;

/**
 * Opens the player's turn on a canvas: the drawing that was begun, or the choice of words for a new one. Waits until
 * the canvas shows that it is the player's turn, since an older state may arrive first. Returns false after a
 * timeout. Once `isHere` returns false, nothing opens, and the canvas waits at the group's home.
 */
export async function startGroupTurn(
  group: Group,
  slotId: string,
  isHere: () => boolean,
  replaces = false,
): Promise<boolean> {
  const { playerId } = service(OwnPlayer);
  const turns = service(GroupPlayService)
    .slotStream(group.id, slotId)
    .pipe(
      filter((slot) => isDrawing(slot, playerId)),
      map(turnOf),
      timeout(turnTimeout),
    );
  const turn = await firstValueFrom(turns).catch(() => undefined);
  if (!isHere()) return true;
  if (turn === undefined) return false;
  const open = replaces ? appNavigator.replace.bind(appNavigator) : appNavigator.push.bind(appNavigator);
  const key = { groupId: group.id, slotId, turn };
  const word = unsentWord(slotId);
  void (word ? open('/groupDrawingScreen', [group, key, word]) : open('/groupWordSelection', [group, key]));
  return true;
}
