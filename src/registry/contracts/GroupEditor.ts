import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import { serviceKey } from '../Registry';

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
export type CreateGroupOutcome =
  { readonly group: Group; readonly isPhotoMissing: boolean } | 'limit' | 'insufficientCoins' | 'failed';
export type UpdateGroupOutcome = 'stored' | 'photoFailed' | 'failed';

/** Makes, changes and ends groups. Whatever says nothing else answers within seconds whether it is done. */
export interface GroupEditor {
  /** In coins. */
  groupCreationPrice(type: GroupType): number;
  /** Whether the player may be in one more group of this kind. */
  canCreateMoreGroups(type: GroupType): Promise<boolean>;
  createGroupWithPayment(wish: NewGroup): Promise<CreateGroupOutcome>;
  updateGroupDetails(groupId: string, details: GroupDetails): Promise<UpdateGroupOutcome>;
  deleteGroup(groupId: string): Promise<boolean>;
  /** For the signed-in player alone. */
  setGroupChatAllowed(groupId: string, allowed: boolean): Promise<boolean>;
  setGroupArchived(groupId: string, archived: boolean): Promise<boolean>;
  reportGroup(group: Group): Promise<boolean>;
}
export const GroupEditor = serviceKey<GroupEditor>('GroupEditor');
