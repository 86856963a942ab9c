import { concatMap, distinctUntilChanged, type Observable } from 'rxjs';
import { BackendError } from '../../backend/BackendError';
import { type FieldChange, serverTime } from '../../backend/Documents';
import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupMember } from '../../records/groups/GroupMember';
import { TrackingEvent } from '../../records/tracking';
import { newUuid } from '../../records/uuid';
import type {
  CreateGroupOutcome,
  GroupDetails,
  GroupsService,
  JoinOutcome,
  NewGroup,
  UpdateGroupOutcome,
} from '../../registry/contracts/GroupsService';
import type { InventoryService } from '../../registry/contracts/InventoryService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import type { StorageService } from '../../registry/contracts/StorageService';
import type { SupportService } from '../../registry/contracts/SupportService';
import { latestAddress } from '../storage/latestAddress';
import { SharedStreams } from '../streams';
import { groupPhotoLink, groupPhotoPath, newGroupRecord, storeNewGroup } from './createGroup';
import type { GroupsRepository } from './GroupsRepository';
import { groupCreationPrice, isBelowGroupLimit, isGroupFull } from './groupLimits';
import {
  isGroupMember,
  type JoinRefusal,
  joinRefusal,
  roleIn,
  type Standing,
  type Standings,
  standingIn,
  successorIn,
} from './membershipRules';
import { isOpenInvite, OwnGroups } from './OwnGroups';

export interface LiveGroupsOptions {
  readonly repository: GroupsRepository;
  readonly player: Pick<OwnPlayer, 'playerId' | 'currentPlayer' | 'privateUser'>;
  readonly inventory: Pick<InventoryService, 'inventory' | 'spendCoinsIn' | 'logCoinTransaction'>;
  readonly storage: StorageService;
  readonly support: SupportService;
  readonly logEvent: (event: TrackingEvent, properties: Readonly<Record<string, unknown>>) => void;
}

export class LiveGroups implements GroupsService {
  private readonly own: OwnGroups;
  private readonly groups: SharedStreams<Group | undefined>;
  private readonly members: SharedStreams<readonly GroupMember[]>;
  private readonly blocklists: SharedStreams<readonly GroupBlockEntry[]>;
  private readonly photos: SharedStreams<string>;

  readonly playerGroups;
  readonly invitations;

  constructor(private readonly options: LiveGroupsOptions) {
    const { repository, storage } = options;
    this.own = new OwnGroups(repository);
    this.playerGroups = this.own.groups;
    this.invitations = this.own.invitations;
    this.groups = new SharedStreams((id) => repository.watchGroup(id));
    this.members = new SharedStreams((id) => repository.watchMembers(id));
    this.blocklists = new SharedStreams((id) => repository.watchBlocklist(id));
    this.photos = new SharedStreams((id) =>
      this.groups.of(id).pipe(
        // A new photo keeps its path, so the time of the change tells them apart.
        distinctUntilChanged((one, other) => photoKey(one) === photoKey(other)),
        concatMap(async (group) =>
          group?.photo === groupPhotoLink(id) ? latestAddress(storage, groupPhotoPath(id)) : '',
        ),
        distinctUntilChanged(),
      ),
    );
  }

  close(): void {
    this.own.close();
    for (const streams of [this.groups, this.members, this.blocklists, this.photos]) streams.close();
  }

  cachedPlayerGroups = (): Promise<readonly Group[]> => this.own.loaded();
  groupStream = (groupId: string): Observable<Group | undefined> => this.groups.of(groupId);
  groupMembersStream = (groupId: string): Observable<readonly GroupMember[]> => this.members.of(groupId);
  groupBlocklistStream = (groupId: string): Observable<readonly GroupBlockEntry[]> =>
    this.blocklists.of(groupId);
  groupPhotoStream = (groupId: string): Observable<string> => this.photos.of(groupId);

  async getGroupCached(groupId: string): Promise<Group | undefined> {
    return this.own.find(groupId) ?? this.options.repository.getGroup(groupId);
  }

  groupCreationPrice(type: GroupType): number {
    const { featureData } = this.options.player.privateUser;
    return groupCreationPrice(type, featureData?.privateGroupsCreated ?? 0);
  }

  async canCreateMoreGroups(type: GroupType): Promise<boolean> {
    return isBelowGroupLimit(type, this.level, await this.cachedPlayerGroups());
  }

  async createGroupWithPayment({ photo, ...wish }: NewGroup): Promise<CreateGroupOutcome> {
    const { repository, inventory, storage, logEvent } = this.options;
    if (!(await this.canCreateMoreGroups(wish.type))) return 'limit';
    if (inventory.inventory.coins < this.groupCreationPrice(wish.type)) return 'insufficientCoins';
    const bare = newGroupRecord(newUuid(), this.playerId, wish);
    // The photo comes first, so that the group never names one that isn't there.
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
      console.error('The group could not be made', error);
      return 'failed';
    }
    logEvent(TrackingEvent.createGroup, { group_id: group.id, created_by: this.playerId, type: group.type });
    return { group, isPhotoMissing: photo !== undefined && !hasPhoto };
  }

  async updateGroupDetails(
    groupId: string,
    { photo, ...details }: GroupDetails,
  ): Promise<UpdateGroupOutcome> {
    const { repository, storage } = this.options;
    if (photo && !(await storage.uploadPng(groupPhotoPath(groupId), photo))) return 'photoFailed';
    const changes: FieldChange[] = Object.entries(details).map(([field, value]) => [[field], value]);
    if (photo) changes.push([['photo'], groupPhotoLink(groupId)]);
    const isDone = await succeeds(
      repository.updateGroup(groupId, [
        ...changes,
        [['updatedAt'], serverTime()],
        [['infoUpdatedBy'], this.playerId],
      ]),
    );
    return isDone ? 'stored' : 'failed';
  }

  async joinGroup(groupId: string): Promise<JoinOutcome> {
    const { repository } = this.options;
    const { playerId, level } = this;
    try {
      const own = await this.cachedPlayerGroups();
      let before: Group | undefined;
      const outcome = await repository.turn<JoinRefusal>(groupId, async (group, transaction) => {
        before = group;
        if (group?.memberIds.includes(playerId)) return new Map();
        const blockEntry = await repository.readBlockEntry(transaction, groupId);
        const isBelowLimit = group !== undefined && isBelowGroupLimit(group.type, level, own);
        const refusal = joinRefusal(group, { playerId, level, isBelowLimit, blockEntry });
        return refusal ?? new Map([[playerId, 'member']]);
      });
      if (outcome === 'denied') return 'failed';
      if (outcome !== 'done') return outcome;
      this.log(TrackingEvent.joinGroup, before, { num_of_players: (before?.memberIds.length ?? 0) + 1 });
      return 'joined';
    } catch (error) {
      if (isOverLimit(error)) return 'limit';
      console.error(`Group ${groupId} could not be joined`, error);
      return 'failed';
    }
  }

  async declineGroupInvite(groupId: string): Promise<boolean> {
    const { playerId } = this;
    const group = await this.turn(groupId, (before) =>
      standingIn(before, playerId) === 'invited' ? new Map([[playerId, 'removed']]) : new Map(),
    );
    this.log(TrackingEvent.rejectInviteGroup, group);
    return group !== undefined;
  }

  async leaveOrDeleteGroup(groupId: string): Promise<boolean> {
    const { playerId } = this;
    const members = await this.options.repository.fetchMembers(groupId).catch(() => []);
    const group = await this.turn(groupId, (before) => {
      const steps = new Map<string, Standing>([[playerId, 'outsider']]);
      const isOnlyOwner = before.ownerIds.length === 1 && before.ownerIds[0] === playerId;
      const successor = isOnlyOwner ? successorIn(before, playerId, members) : undefined;
      return successor ? steps.set(successor, 'owner') : steps;
    });
    return group !== undefined;
  }

  async deleteGroup(groupId: string): Promise<boolean> {
    const isDone = await succeeds(this.options.repository.deleteGroup(groupId));
    if (isDone) this.log(TrackingEvent.deleteGroup, this.own.find(groupId));
    return isDone;
  }

  async sendGroupInvite(groupId: string, playerId: string): Promise<boolean> {
    const group = await this.turn(groupId, (before) => {
      if (isGroupFull(before)) return undefined;
      const isIn = standingIn(before, playerId) === 'invited' || isGroupMember(before, playerId);
      return isIn ? new Map() : new Map([[playerId, 'invited']]);
    });
    this.log(TrackingEvent.inviteGroup, group, { invitee_id: playerId });
    return group !== undefined;
  }

  async withdrawGroupInvite(groupId: string, playerId: string): Promise<boolean> {
    const group = await this.turn(groupId, (before) =>
      standingIn(before, playerId) === 'invited' ? new Map([[playerId, 'outsider']]) : new Map(),
    );
    return group !== undefined;
  }

  async clearOldGroupInvites(groupId: string): Promise<void> {
    const invites = await this.options.repository.fetchInvites(groupId).catch(() => []);
    const old = invites.filter((invite) => !isOpenInvite(invite)).map(({ playerId }) => playerId);
    if (old.length === 0) return;
    await this.turn(groupId, (before) => {
      const waiting = old.filter((id) => standingIn(before, id) === 'invited');
      return new Map(waiting.map((id) => [id, 'outsider']));
    });
  }

  async kickFromGroup(groupId: string, playerId: string): Promise<boolean> {
    const group = await this.turn(groupId, () => new Map([[playerId, 'removed']]));
    const players = { affected_player: playerId, num_of_players: group?.memberIds.length };
    this.log(TrackingEvent.removePlayerGroup, group, players);
    return group !== undefined;
  }

  promoteToModerator = (groupId: string, playerId: string): Promise<boolean> =>
    this.changeRoles(groupId, new Map([[playerId, 'moderator']]));

  demoteModerator = (groupId: string, playerId: string): Promise<boolean> =>
    this.changeRoles(groupId, new Map([[playerId, 'member']]));

  transferGroupOwnership(groupId: string, playerId: string): Promise<boolean> {
    const roles: [string, Standing][] = [
      [this.playerId, 'member'],
      [playerId, 'owner'],
    ];
    return this.changeRoles(groupId, new Map(roles));
  }

  setGroupChatAllowed = (groupId: string, allowed: boolean): Promise<boolean> =>
    this.setOwnSetting(groupId, 'chatMuteSettings', allowed);

  setGroupArchived = (groupId: string, archived: boolean): Promise<boolean> =>
    this.setOwnSetting(groupId, 'groupArchiveSettings', archived);

  async reportGroup(group: Group): Promise<boolean> {
    const isFiled = await this.options.support.saveSupportIncident('reportGroup', { groupId: group.id });
    if (isFiled) this.log(TrackingEvent.reportGroup, group);
    return isFiled;
  }

  private get playerId(): string {
    return this.options.player.playerId;
  }

  private get level(): number {
    return this.options.player.currentPlayer.user.level ?? 0;
  }

  private async changeRoles(groupId: string, roles: Standings): Promise<boolean> {
    const group = await this.turn(groupId, () => roles);
    for (const [playerId, role] of group ? roles : []) {
      const change = { old_role: roleIn(group!, playerId), new_role: role };
      this.log(TrackingEvent.changeRole, group, { affected_player: playerId, ...change });
    }
    return group !== undefined;
  }

  private setOwnSetting(groupId: string, setting: string, value: boolean): Promise<boolean> {
    const change: FieldChange = [['settings', setting, this.playerId], value];
    return succeeds(this.options.repository.updateGroup(groupId, [change]));
  }

  /** Answers the group as it was before; undefined when nothing was changed. */
  private async turn(
    groupId: string,
    steps: (group: Group) => Standings | undefined,
  ): Promise<Group | undefined> {
    let before: Group | undefined;
    const change = this.options.repository.turn(groupId, (group) => {
      before = group;
      return (group && steps(group)) ?? 'refused';
    });
    const outcome = await change.catch((error) => {
      console.error(`Group ${groupId} could not be changed`, error);
      return 'failed';
    });
    return outcome === 'done' ? before : undefined;
  }

  private log(
    event: TrackingEvent,
    group: Group | undefined,
    more: Readonly<Record<string, unknown>> = {},
  ): void {
    if (group) this.options.logEvent(event, { group_id: group.id, type: group.type, ...more });
  }
}

/** The player has come into another group on another phone at the same moment. */
const isOverLimit = (error: unknown): boolean => error instanceof BackendError && error.details === 'limit';

const photoKey = (group: Group | undefined): string =>
  group?.photo ? String(group.updatedAt.toMillis()) : '';

async function succeeds(write: Promise<void>): Promise<boolean> {
  try {
    await write;
    return true;
  } catch (error) {
    console.error('The group could not be changed', error);
    return false;
  }
}
