import { isGroupMember } from '../../../data/groups/membershipRules';
import type { Group } from '../../../records/groups/Group';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useBloc } from '../../../state/useBloc';
import type { CanvasTurn } from './CanvasTurn';

/**
 * Returns true if the turn ended because the player was removed or the group deleted. `useGroup` shows the message
 * for that.
 */
export function useIsOut(group: Group, turn: CanvasTurn): boolean {
  const isCanvasGone = useBloc(turn, (state) => state.type === 'lost' && state.slot.id === '');
  return isCanvasGone || !isGroupMember(group, service(OwnPlayer).playerId);
}
