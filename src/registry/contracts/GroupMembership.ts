import type { JoinRefusal } from '../../data/groups/membershipRules';
import { serviceKey } from '../Registry';

/** 'failed': it didn't happen, and may be tried again. */
export type JoinOutcome = 'joined' | JoinRefusal | 'failed';

/** 'denied': the player may not do that, so trying again never helps. 'failed': it may be tried again. */
export type InviteOutcome = 'done' | 'full' | 'denied' | 'failed';

/**
 * Who is in a group, and as what; `data/groups/membershipRules` tells who may change that. Each change looks at the
 * group as it stands then, answers within seconds and, unless it says otherwise, whether it is done.
 */
export interface GroupMembership {
  /** The one way in: by link, search, invitation or chat. */
  joinGroup(groupId: string): Promise<JoinOutcome>;
  declineGroupInvite(groupId: string): Promise<boolean>;
  /** An owner who leaves hands the group on; with the last member it ends. */
  leaveOrDeleteGroup(groupId: string): Promise<boolean>;
  /** Also invites back who was removed, if the player may. */
  sendGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome>;
  withdrawGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome>;
  /** Takes back what nobody has answered within a week. For admins. */
  clearOldGroupInvites(groupId: string): Promise<void>;
  kickFromGroup(groupId: string, playerId: string): Promise<boolean>;
  promoteToModerator(groupId: string, playerId: string): Promise<boolean>;
  demoteModerator(groupId: string, playerId: string): Promise<boolean>;
  transferGroupOwnership(groupId: string, playerId: string): Promise<boolean>;
  /** The player looks at the group's canvases. */
  touchMemberLastSeen(groupId: string): void;
}
export const GroupMembership = serviceKey<GroupMembership>('GroupMembership');
