import { distinctUntilChanged, firstValueFrom, type Observable, of, switchMap } from 'rxjs';
import { nowMillis } from '../../backend/clock';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupMember } from '../../records/groups/GroupMember';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import type { Players } from '../../registry/contracts/Players';
import type { StorageService } from '../../registry/contracts/StorageService';
import { week } from '../../state/durations';
import { latestAddress } from '../storage/latestAddress';
import { SharedStreams } from '../streams';
import { groupPhotoLink, groupPhotoPath } from './createGroup';
import type { GroupsRepository } from './GroupsRepository';
import { OwnGroups } from './OwnGroups';

export interface LiveGroupsOptions {
  readonly repository: GroupsRepository;
  readonly player: Pick<OwnPlayer, 'currentPlayer'>;
  readonly players: Pick<Players, 'fetchPlayer'>;
  readonly storage: StorageService;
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
        // A new photo has the same path, so the time of the change is compared, too.
        distinctUntilChanged((one, other) => photoKey(one) === photoKey(other)),
        switchMap((group) =>
          group?.photo === groupPhotoLink(id) ? latestAddress(storage, groupPhotoPath(id)) : of(''),
        ),
        distinctUntilChanged(),
      ),
    );
  }

  close(): void {
    this.own.close();
    for (const streams of [this.groups, this.members, this.blocklists, this.photos]) streams.close();
  }

  inviterIn = (groupId: string): string => this.own.inviterIn(groupId);
  cachedPlayerGroups = (): Promise<readonly Group[]> => this.own.loaded();
  groupStream = (groupId: string): Observable<Group | undefined> => this.groups.of(groupId);
  groupMembersStream = (groupId: string): Observable<readonly GroupMember[]> => this.members.of(groupId);
  groupBlocklistStream = (groupId: string): Observable<readonly GroupBlockEntry[]> =>
    this.blocklists.of(groupId);
  groupPhotoStream = (groupId: string): Observable<string> => this.photos.of(groupId);

  async getGroupCached(groupId: string): Promise<Group | undefined> {
    return this.own.find(groupId) ?? this.options.repository.getGroup(groupId);
  }

  async groupAverageLevel(groupId: string): Promise<number> {
    const { players, player } = this.options;
    const members = await firstValueFrom(this.members.of(groupId), { defaultValue: [] });
    const since = nowMillis() - week;
    const recent = members.filter(({ lastSeen }) => lastSeen !== undefined && lastSeen.toMillis() > since);
    const records = await Promise.all(recent.map(({ playerId }) => players.fetchPlayer(playerId)));
    const levels = records.filter(({ user }) => user.id !== '').map(({ user }) => user.level ?? 0);
    const sum = levels.reduce((total, level) => total + level, 0);
    return sum > 0 ? Math.floor(sum / levels.length) : (player.currentPlayer.user.level ?? 0);
  }
}

const photoKey = (group: Group | undefined): string =>
  group?.photo ? String(group.updatedAt.toMillis()) : '';
