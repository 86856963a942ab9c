import type { Observable } from 'rxjs';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupInvite, GroupMember } from '../../records/groups/GroupMember';
import { serviceKey } from '../Registry';

export interface GroupInvitation {
  readonly group: Group;
  readonly invite: GroupInvite;
}

/** The player's groups, and what there is to know of any group. */
export interface GroupsService {
  /** The groups that the player is in, the latest list first. */
  readonly playerGroups: Observable<readonly Group[]>;
  /** Where the player is invited, not longer than a week ago; the newest first. */
  readonly invitations: Observable<readonly GroupInvitation[]>;
  /** Who has invited the player there; "" for nobody. */
  inviterIn(groupId: string): string;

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
  /** Of the members who played within the last week. */
  groupAverageLevel(groupId: string): Promise<number>;
}
export const GroupsService = serviceKey<GroupsService>('GroupsService');
