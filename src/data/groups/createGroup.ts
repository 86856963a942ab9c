import { increment, type Transaction } from '../../backend/Documents';
import { documentPath } from '../../records/documentPath';
import { emptyGroup, type Group, groupShape } from '../../records/groups/Group';
import { groupMemberShape } from '../../records/groups/GroupMember';
import { readPrivateUserData } from '../../records/PrivateUserData';
import { storageScheme } from '../../records/UserData';
import type { NewGroup } from '../../registry/contracts/GroupEditor';
import { groupCreationPrice } from './groupLimits';
import { newGroupMember } from './recordStep';

export const groupPhotoPath = (groupId: string): string => `groups/${groupId}.png`;
export const groupPhotoLink = (groupId: string): string => `${storageScheme}${groupPhotoPath(groupId)}`;

/** Returns a new group with its creator as the only member. */
export function newGroupRecord(id: string, creator: string, wish: Omit<NewGroup, 'id' | 'photo'>): Group {
  const { type, name, description = '', minLevelToJoin = 1 } = wish;
  const people = { creator, memberIds: [creator], ownerIds: [creator], infoUpdatedBy: creator };
  return {
    ...emptyGroup,
    ...people,
    id,
    version: 1,
    type,
    name,
    description,
    minLevelToJoin: type === 'private' ? 1 : minLevelToJoin,
  };
}

/** Stores the group with its first member and counts it for its creator. Returns its price in coins. */
export async function storeNewGroup(transaction: Transaction, group: Group): Promise<number> {
  const privateUser = documentPath('private_user', group.creator);
  const { data } = await transaction.get(privateUser);
  const created = data ? (readPrivateUserData(data).featureData?.privateGroupsCreated ?? 0) : 0;
  const member = newGroupMember(group.creator, 'owner');
  transaction
    .set(documentPath('groups', group.id), groupShape.write(group))
    .set(documentPath('groups/members', group.id, group.creator), groupMemberShape.write(member));
  if (group.type === 'private') {
    if (data) transaction.update(privateUser, { featureData: { privateGroupsCreated: increment(1) } });
    else transaction.set(privateUser, { featureData: { privateGroupsCreated: 1 } });
  }
  return groupCreationPrice(group.type, created);
}
