import { filter, firstValueFrom, map, timeout } from 'rxjs';
import { isDrawing, turnOf } from '../../data/groups/canvasRules';
import type { Group } from '../../records/groups/Group';
import { type ClaimOutcome, GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { unsentWord } from '../turns/unsentDrawing';
import { isAtGroupHome } from './groupNavigation';

const turnTimeout = 10_000;

/**
 * Opens the player's turn on a canvas: the drawing that was begun, or the choice of words for a new one. Waits until
 * the canvas shows that it is the player's turn, since an older state may arrive first. Returns false after a
 * timeout. Once `isHere` returns false, nothing opens. The canvas then waits for a player who is at the group's home,
 * and is given up for others otherwise.
 */
export async function startGroupTurn(
  group: Group,
  slotId: string,
  isHere: () => boolean,
  replaces = false,
): Promise<boolean> {
  const { playerId } = service(OwnPlayer);
  const play = service(GroupPlayService);
  const turns = play.slotStream(group.id, slotId).pipe(
    filter((slot) => isDrawing(slot, playerId)),
    map(turnOf),
    timeout(turnTimeout),
  );
  const turn = await firstValueFrom(turns).catch(() => undefined);
  if (turn === undefined) return !isHere();
  const key = { groupId: group.id, slotId, turn };
  const word = unsentWord(slotId);
  if (!isHere()) {
    if (!word && !isAtGroupHome(group.id)) void play.releaseSlotClaim(key);
    return true;
  }
  void play.giveUpOtherClaimedSlots(group.id, slotId);
  const open = replaces ? appNavigator.replace.bind(appNavigator) : appNavigator.push.bind(appNavigator);
  if (word) void open('/groupDrawingScreen', [group, key, word]);
  else {
    void open('/groupWordSelection', [group, key]).then(() => {
      // The page does so itself, but the player may have left while it was still loading.
      if (!appNavigator.isOnTop('/groupDrawingScreen')) void play.releaseSlotClaim(key);
    });
  }
  return true;
}

interface ClaimOptions {
  readonly replaces?: boolean;
  /** Called even if the player has stopped waiting for it. */
  readonly onOutcome?: (outcome: ClaimOutcome) => void;
}

/**
 * Claims an empty canvas and opens the player's turn on it, or gives it up if the player is elsewhere by then: the answer
 * may come long after the player has stopped waiting for it.
 */
export const claimGroupTurn = (
  group: Group,
  slotId: string,
  isHere: () => boolean,
  { replaces, onOutcome }: ClaimOptions = {},
): Promise<ClaimOutcome | undefined> =>
  requestWithSpinner({
    name: `draw on ${slotId}`,
    send: () => service(GroupPlayService).claimSlot(group.id, slotId),
    async onResult(answer, isAwaited) {
      const start = () => startGroupTurn(group, slotId, () => isAwaited() && isHere(), replaces);
      const outcome = answer === 'claimed' && !(await start()) ? 'failed' : answer;
      onOutcome?.(outcome);
      return outcome;
    },
  });
