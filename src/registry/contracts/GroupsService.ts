import type { Observable } from 'rxjs';
import type { JoinRefusal } from '../../data/groups/membershipRules';
import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupInvite, GroupMember } from '../../records/groups/GroupMember';
import { serviceKey } from '../Registry';

export interface GroupInvitation {
  readonly group: Group;
  readonly invite: GroupInvite;
}

export interface GroupDetails {
  readonly name?: string;
  readonly description?: string;
  readonly minLevelToJoin?: number;
  /** PNG. */
  readonly photo?: Uint8Array;
}

export interface NewGroup extends GroupDetails {
  readonly type: GroupType;
  readonly name: string;
}

/** 'failed': it didn't happen, and may be tried again. */
export type JoinOutcome = 'joined' | JoinRefusal | 'failed';
export type CreateGroupOutcome =
  { readonly group: Group; readonly isPhotoMissing: boolean } | 'limit' | 'insufficientCoins' | 'failed';
export type UpdateGroupOutcome = 'stored' | 'photoFailed' | 'failed';

/**
 * The player's groups, and everybody's standing in them; `data/groups/membershipRules` tells who may do what.
 * Whatever changes something looks at the group as it stands then, answers within seconds and, unless it says
 * otherwise, whether it is done.
 */
export interface GroupsService {
  /** The groups that the player is in, the latest list first. */
  readonly playerGroups: Observable<readonly Group[]>;
  /** Where the player is invited, not longer than a week ago. */
  readonly invitations: Observable<readonly GroupInvitation[]>;

  /** Waits until the player's groups are known. */
  cachedPlayerGroups(): Promise<readonly Group[]>;
  /** Also for groups that the player isn't in. Undefined when there is no such group; fails when it can't be read. */
  getGroupCached(groupId: string): Promise<Group | undefined>;
  /** Undefined once the group is gone. */
  groupStream(groupId: string): Observable<Group | undefined>;
  groupMembersStream(groupId: string): Observable<readonly GroupMember[]>;
  groupBlocklistStream(groupId: string): Observable<readonly GroupBlockEntry[]>;
  /** The address of the group's photo, "" without one. */
  groupPhotoStream(groupId: string): Observable<string>;

  /** In coins. */
  groupCreationPrice(type: GroupType): number;
  /** Whether the player may be in one more group of this kind. */
  canCreateMoreGroups(type: GroupType): Promise<boolean>;
  createGroupWithPayment(wish: NewGroup): Promise<CreateGroupOutcome>;
  updateGroupDetails(groupId: string, details: GroupDetails): Promise<UpdateGroupOutcome>;

  /** The one way in: by link, search, invitation or chat. */
  joinGroup(groupId: string): Promise<JoinOutcome>;
  declineGroupInvite(groupId: string): Promise<boolean>;
  /** An owner who leaves hands the group on; with the last member it ends. */
  leaveOrDeleteGroup(groupId: string): Promise<boolean>;
  deleteGroup(groupId: string): Promise<boolean>;

  /** Also invites back who was removed, if the player may. */
  sendGroupInvite(groupId: string, playerId: string): Promise<boolean>;
  withdrawGroupInvite(groupId: string, playerId: string): Promise<boolean>;
  /** Takes back what nobody has answered within a week. For admins. */
  clearOldGroupInvites(groupId: string): Promise<void>;
  kickFromGroup(groupId: string, playerId: string): Promise<boolean>;
  promoteToModerator(groupId: string, playerId: string): Promise<boolean>;
  demoteModerator(groupId: string, playerId: string): Promise<boolean>;
  transferGroupOwnership(groupId: string, playerId: string): Promise<boolean>;

  /** For the signed-in player alone. */
  setGroupChatAllowed(groupId: string, allowed: boolean): Promise<boolean>;
  setGroupArchived(groupId: string, archived: boolean): Promise<boolean>;
  reportGroup(group: Group): Promise<boolean>;
}
export const GroupsService = serviceKey<GroupsService>('GroupsService');
