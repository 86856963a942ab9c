import type { Observable } from 'rxjs';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupInvite, GroupMember } from '../../records/groups/GroupMember';
import { serviceKey } from '../Registry';

export interface GroupInvitation {
  readonly group: Group;
  readonly invite: GroupInvite;
}

/** Reads the player's groups, and data of any group. */
export interface GroupsService {
  /** Emits the player's current groups, then every change. */
  readonly playerGroups: Observable<readonly Group[]>;
  /** Emits the player's invitations of the last week, newest first. */
  readonly invitations: Observable<readonly GroupInvitation[]>;
  /** Returns the id of the player who invited this one to the group, or "". */
  inviterIn(groupId: string): string;

  /** Returns the player's groups, as soon as they are loaded. */
  cachedPlayerGroups(): Promise<readonly Group[]>;
  /** Works for any group. Returns undefined if there is no such group; fails if it can't be read. */
  getGroupCached(groupId: string): Promise<Group | undefined>;
  /** Emits undefined once the group is deleted. */
  groupStream(groupId: string): Observable<Group | undefined>;
  groupMembersStream(groupId: string): Observable<readonly GroupMember[]>;
  groupBlocklistStream(groupId: string): Observable<readonly GroupBlockEntry[]>;
  /** Emits the address of the group's photo, or "" if it has none. */
  groupPhotoStream(groupId: string): Observable<string>;
  /** Returns the average level of members who played within the last week. */
  groupAverageLevel(groupId: string): Promise<number>;
}
export const GroupsService = serviceKey<GroupsService>('GroupsService');
