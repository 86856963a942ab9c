import { serverTime } from '../../backend/Documents';
import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import { sameRecord } from '../../records/sameRecord';
import { TrackingEvent } from '../../records/tracking';
import { newUuid } from '../../records/uuid';
import type {
  CreateGroupOutcome,
  GroupDetails,
  GroupEditor,
  NewGroup,
  UpdateGroupOutcome,
} from '../../registry/contracts/GroupEditor';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { InventoryService } from '../../registry/contracts/InventoryService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import type { StorageService } from '../../registry/contracts/StorageService';
import type { SupportService } from '../../registry/contracts/SupportService';
import { succeeds } from '../succeeds';
import { groupPhotoLink, groupPhotoPath, newGroupRecord, storeNewGroup } from './createGroup';
import type { GroupsRepository } from './GroupsRepository';
import { groupCreationPrice, isBelowGroupLimit } from './groupLimits';
import { isOverLimit } from './isOverLimit';
import type { LogGroupEvent } from './logGroupEvent';

export interface LiveGroupEditorOptions {
  readonly repository: GroupsRepository;
  readonly player: Pick<OwnPlayer, 'playerId' | 'currentPlayer' | 'privateUser'>;
  readonly groups: Pick<GroupsService, 'cachedPlayerGroups' | 'getGroupCached'>;
  readonly inventory: Pick<InventoryService, 'inventory' | 'spendCoinsIn' | 'logCoinTransaction'>;
  readonly storage: StorageService;
  readonly support: SupportService;
  readonly log: LogGroupEvent;
}

const unchanged = 'The group could not be changed';

export class LiveGroupEditor implements GroupEditor {
  constructor(private readonly options: LiveGroupEditorOptions) {}

  groupCreationPrice(type: GroupType): number {
    const { featureData } = this.options.player.privateUser;
    return groupCreationPrice(type, featureData?.privateGroupsCreated ?? 0);
  }

  async canCreateMoreGroups(type: GroupType): Promise<boolean> {
    const { player, groups } = this.options;
    return isBelowGroupLimit(type, player.currentPlayer.user.level ?? 0, await groups.cachedPlayerGroups());
  }

  async createGroupWithPayment({ id = newUuid(), photo, ...wish }: NewGroup): Promise<CreateGroupOutcome> {
    const { repository, inventory, storage, player, groups, log } = this.options;
    const known = (await groups.cachedPlayerGroups()).find((group) => group.id === id);
    if (known) return this.describeAgain(known, { photo, ...wish });
    if (!(await this.canCreateMoreGroups(wish.type))) return 'limit';
    if (inventory.inventory.coins < this.groupCreationPrice(wish.type)) return 'insufficientCoins';
    const bare = newGroupRecord(id, player.playerId, wish);
    // Uploads the photo first, so that the group never refers to a missing one.
    const hasPhoto = photo !== undefined && (await storage.uploadPng(groupPhotoPath(bare.id), photo));
    const group = hasPhoto ? { ...bare, photo: groupPhotoLink(bare.id) } : bare;
    try {
      const price = await repository.write(async (transaction) => {
        const cost = await storeNewGroup(transaction, group);
        inventory.spendCoinsIn(transaction, cost);
        return cost;
      });
      if (price > 0) inventory.logCoinTransaction('spend', 'create_group', -price);
    } catch (error) {
      if (isOverLimit(error)) return 'limit';
      console.error('The group could not be created', error);
      return 'failed';
    }
    log(TrackingEvent.createGroup, group, { created_by: player.playerId });
    return { group, isPhotoMissing: photo !== undefined && !hasPhoto };
  }

  async updateGroupDetails(
    groupId: string,
    { photo, ...details }: GroupDetails,
  ): Promise<UpdateGroupOutcome> {
    const { repository, storage, player } = this.options;
    if (photo && !(await storage.uploadPng(groupPhotoPath(groupId), photo))) return 'photoFailed';
    const changes = {
      ...details,
      ...(photo && { photo: groupPhotoLink(groupId) }),
      updatedAt: serverTime(),
      infoUpdatedBy: player.playerId,
    };
    const isDone = await succeeds(repository.updateGroup(groupId, changes), unchanged);
    return isDone ? 'stored' : 'failed';
  }

  async deleteGroup(groupId: string): Promise<boolean> {
    const { repository, groups, log } = this.options;
    const group = await groups.getGroupCached(groupId).catch(() => undefined);
    const isDone = await succeeds(repository.deleteGroup(groupId), unchanged);
    if (isDone) log(TrackingEvent.deleteGroup, group);
    return isDone;
  }

  setGroupChatAllowed = (groupId: string, allowed: boolean): Promise<boolean> =>
    succeeds(this.options.repository.setOwnSetting(groupId, 'chatMuteSettings', allowed), unchanged);

  setGroupArchived = (groupId: string, archived: boolean): Promise<boolean> =>
    succeeds(this.options.repository.setOwnSetting(groupId, 'groupArchiveSettings', archived), unchanged);

  async reportGroup(group: Group): Promise<boolean> {
    const isFiled = await this.options.support.saveSupportIncident('reportGroup', { groupId: group.id });
    if (isFiled) this.options.log(TrackingEvent.reportGroup, group);
    return isFiled;
  }

  /** The answer to a creation was lost. Until the next try the player may have changed what they had entered. */
  private async describeAgain(known: Group, { photo, ...wish }: NewGroup): Promise<CreateGroupOutcome> {
    const { name, description, minLevelToJoin } = newGroupRecord(known.id, known.creator, wish);
    const group = { ...known, name, description, minLevelToJoin };
    const isStored =
      sameRecord(known, group) ||
      (await this.updateGroupDetails(known.id, { name, description, minLevelToJoin })) === 'stored';
    if (!isStored) return 'failed';
    const hasPhoto = !photo || (await this.updateGroupDetails(known.id, { photo })) === 'stored';
    return { group, isPhotoMissing: !hasPhoto };
  }
}
