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
 * Opens the player's turn on a canvas, whether it has just begun or goes on: the drawing that was begun, or the words
 * for a new one. What the canvas said before may still be on its way, so the turn is named by the first news that the
 * player draws there.
 */
export async function startGroupTurn(group: Group, slotId: string, replaces = false): Promise<boolean> {
  const { playerId } = service(OwnPlayer);
  const turns = service(GroupPlayService)
    .slotStream(group.id, slotId)
    .pipe(
      filter((slot) => isDrawing(slot, playerId)),
      map(turnOf),
      timeout(turnTimeout),
    );
  const turn = await firstValueFrom(turns).catch(() => undefined);
  if (turn === undefined) return false;
  const open = replaces ? appNavigator.replace.bind(appNavigator) : appNavigator.push.bind(appNavigator);
  const key = { groupId: group.id, slotId, turn };
  const word = unsentWord(slotId);
  void (word ? open('/groupDrawingScreen', [group, key, word]) : open('/groupWordSelection', [group, key]));
  return true;
}
