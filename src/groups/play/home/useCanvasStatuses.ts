import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { type CanvasStatus, canvasStatus } from './canvasStatus';

const none: ReadonlySet<string> = new Set();

/** Returns what the player can do with these canvases. */
export function useCanvasStatuses(canvases: readonly GroupSlot[]): readonly CanvasStatus[] {
  const sending = useStream(service(GroupPlayService).sendingSlots, none);
  const { playerId } = service(OwnPlayer);
  return canvases.map((slot) => canvasStatus(slot, playerId, sending));
}
