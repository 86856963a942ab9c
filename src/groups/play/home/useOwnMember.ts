import type { GroupMember } from '../../../records/groups/GroupMember';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useMembers } from '../../membership/useMembers';

/** Returns the player's own member record in the group, or undefined for guests. */
export const useOwnMember = (groupId: string): GroupMember | undefined =>
  useMembers(groupId).find(({ playerId }) => playerId === service(OwnPlayer).playerId);
