import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import { serviceKey } from '../Registry';

export interface GroupDetails {
  readonly name?: string;
  readonly description?: string;
  readonly minLevelToJoin?: number;
  /** The group's photo as PNG. */
  readonly photo?: Uint8Array;
}

export interface NewGroup extends GroupDetails {
  /** With the same id, a second request finds the group of the first one, whose answer may have been lost. */
  readonly id?: string;
  readonly type: GroupType;
  readonly name: string;
}

/** 'failed': nothing was created, and the player may try again. */
export type CreateGroupOutcome =
  { readonly group: Group; readonly isPhotoMissing: boolean } | 'limit' | 'insufficientCoins' | 'failed';
export type UpdateGroupOutcome = 'stored' | 'photoFailed' | 'failed';

/** Creates, changes and deletes groups. Methods that return a boolean tell within seconds whether they succeeded. */
export interface GroupEditor {
  /** Returns the price in coins. */
  groupCreationPrice(type: GroupType): number;
  /** Returns whether the player may be in one more group of this kind. */
  canCreateMoreGroups(type: GroupType): Promise<boolean>;
  createGroupWithPayment(wish: NewGroup): Promise<CreateGroupOutcome>;
  updateGroupDetails(groupId: string, details: GroupDetails): Promise<UpdateGroupOutcome>;
  deleteGroup(groupId: string): Promise<boolean>;
  /** Applies to the signed-in player alone. */
  setGroupChatAllowed(groupId: string, allowed: boolean): Promise<boolean>;
  setGroupArchived(groupId: string, archived: boolean): Promise<boolean>;
  reportGroup(group: Group): Promise<boolean>;
}
export const GroupEditor = serviceKey<GroupEditor>('GroupEditor');
