import type { JoinRefusal } from '../../data/groups/membershipRules';
import { serviceKey } from '../Registry';

/** 'failed': the player hasn't joined, and may try again. */
export type JoinOutcome = 'joined' | JoinRefusal | 'failed';

/** 'denied': the player isn't allowed to do that, so a retry never helps. 'failed': a retry may help. */
export type InviteOutcome = 'done' | 'full' | 'denied' | 'failed';

/**
 * Changes who belongs to a group and with which role. `data/groups/membershipRules` has the rights. Each change is
 * checked against the group's current state and returns within seconds whether it succeeded, unless it says
 * otherwise.
 */
export interface GroupMembership {
  /** Every player joins this way: by link, search, invitation or chat. */
  joinGroup(groupId: string): Promise<JoinOutcome>;
  declineGroupInvite(groupId: string): Promise<boolean>;
  /** An owner who leaves passes the group on to another member. The last member deletes it by leaving. */
  leaveOrDeleteGroup(groupId: string): Promise<boolean>;
  /** Can also invite somebody who was removed from the group, if the player's role allows that. */
  sendGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome>;
  withdrawGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome>;
  /** Returns the players who haven't answered their invitation within a week. */
  expiredInvitees(groupId: string): Promise<readonly string[]>;
  /** Withdraws their invitations: admins all, others those that they have sent. Then they can be invited again. */
  clearOldGroupInvites(groupId: string): Promise<void>;
  kickFromGroup(groupId: string, playerId: string): Promise<boolean>;
  promoteToModerator(groupId: string, playerId: string): Promise<boolean>;
  demoteModerator(groupId: string, playerId: string): Promise<boolean>;
  transferGroupOwnership(groupId: string, playerId: string): Promise<boolean>;
  /** Called when the player looks at the group's canvases. */
  touchMemberLastSeen(groupId: string): void;
}
export const GroupMembership = serviceKey<GroupMembership>('GroupMembership');
