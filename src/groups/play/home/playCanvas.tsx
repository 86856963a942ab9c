import { filter, firstValueFrom, timeout } from 'rxjs';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import type { Group } from '../../../records/groups/Group';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { playerDisplayName } from '../../../records/PlayerRecord';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { Players } from '../../../registry/contracts/Players';
import { service } from '../../../registry/services';
import { openGroupGuessingScreen } from '../../../services/groups/openGroupGuessingScreen';
import { claimGroupTurn, startGroupTurn } from '../../../services/groups/startGroupTurn';
import { enterTurn } from '../../../services/turns/unfinishedTurn';
import { DrawingSharePopup } from '../../../sharing/DrawingSharePopup';
import { appNavigator } from '../../../ui/navigation/Navigator';
import { showPopup } from '../../../ui/overlays/showPopup';
import { showFailed } from '../../../ui/overlays/toasts';
import { showNotice } from '../../membership/notices';
import { canvasStatus } from './canvasStatus';

const newsTimeout = 3000;

/** Opens what the player can do with a canvas: draw, guess or share. */
export async function playCanvas(group: Group, slot: GroupSlot): Promise<void> {
  switch (canvasStatus(slot, service(OwnPlayer).playerId)) {
    case 'draw':
      return enterTurn(slot.id, () => draw(group, slot));
    case 'guess':
      return enterTurn(slot.turnDrawingKey, async () => {
        if (!(await openGroupGuessingScreen(group, slot.turnDrawingKey))) showFailed();
      });
    case 'sent':
      showPopup(<DrawingSharePopup drawingId={slot.turnDrawingKey} />);
  }
}

async function draw(group: Group, slot: GroupSlot): Promise<void> {
  const isHere = appNavigator.noteTop();
  if (slot.state !== 'empty') {
    if (!(await startGroupTurn(group, slot.id, isHere))) showFailed();
    return;
  }
  await claimGroupTurn(group, slot.id, isHere, {
    onOutcome(outcome) {
      if (outcome === 'taken') void showTooLate(group, slot.id);
      if (outcome === 'failed') showFailed();
      // The page itself tells players who were removed.
    },
  });
}

/**
 * Says who was faster, unless it was the player on another phone. The refusal may arrive before the canvas shows who
 * draws.
 */
async function showTooLate(group: Group, slotId: string): Promise<void> {
  const taken = service(GroupPlayService)
    .slotStream(group.id, slotId)
    .pipe(
      filter(({ state }) => state !== 'empty'),
      timeout(newsTimeout),
    );
  const slot = await firstValueFrom(taken).catch(() => undefined);
  if (!slot || canvasStatus(slot, service(OwnPlayer).playerId) !== 'wait') return;
  const name = playerDisplayName(await service(Players).fetchPlayer(slot.turn));
  showNotice({
    picture: <PlayerPhoto playerId={slot.turn} size={80} />,
    title: 'Too late',
    message: (
      <>
        <b>{name}</b> has already started drawing on this canvas. Pick another one.
      </>
    ),
  });
}
