import type { Observable } from 'rxjs';
import {
  type AnyFields,
  arrayRemove,
  arrayUnion,
  type Documents,
  serverTime,
  type Transaction,
  type WriteValue,
} from '../../backend/Documents';
import type { FieldChanges } from '../../backend/FieldChanges';
import type { StoredOf } from '../../records/collections';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupInvite, GroupMember } from '../../records/groups/GroupMember';
import { where } from '../../records/where';
import { type Collection, openCollection } from '../openCollection';
import { liveDocument, liveQuery } from '../streams';
import {
  idLists,
  type Membership,
  type MembershipChanges,
  mayChangeMembership,
  membershipIn,
  withMemberships,
} from './membershipRules';
import { recordStep } from './recordStep';
import { transactInGroup } from './transactInGroup';

/** Milliseconds after which a write is aborted. It is reported as failed only once it can't succeed any more. */
const writeTimeout = 10_000;

/** Returns the players' new memberships, or why they can't be changed. */
type Decide<Refusal extends string> = (
  group: Group | undefined,
  transaction: Transaction,
) => MembershipChanges | Refusal | Promise<MembershipChanges | Refusal>;

/** Reads and writes groups in the backend for the signed-in player. */
export class GroupsRepository {
  private readonly groups: Collection<'groups'>;

  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {
    this.groups = openCollection(documents, 'groups');
  }

  getGroup(groupId: string): Promise<Group | undefined> {
    return this.groups.get(groupId);
  }

  watchGroup(groupId: string): Observable<Group | undefined> {
    return liveDocument(this.groups, groupId);
  }

  /** Watches the groups that have the player in this list. */
  watchOwnGroups(list: 'memberIds' | 'invitedIds'): Observable<readonly Group[]> {
    return liveQuery(this.groups, { where: [where('groups', list, 'array-contains', this.playerId)] });
  }

  fetchMembers(groupId: string): Promise<readonly GroupMember[]> {
    return openCollection(this.documents, 'groups/members', groupId).query({});
  }

  watchMembers(groupId: string): Observable<readonly GroupMember[]> {
    return liveQuery(openCollection(this.documents, 'groups/members', groupId), {});
  }

  watchBlocklist(groupId: string): Observable<readonly GroupBlockEntry[]> {
    return liveQuery(openCollection(this.documents, 'groups/blocklist', groupId), {});
  }

  /** Returns the player's own invitation. */
  fetchInvite(groupId: string): Promise<GroupInvite | undefined> {
    return openCollection(this.documents, 'groups/invites', groupId).get(this.playerId);
  }

  fetchInvites(groupId: string): Promise<readonly GroupInvite[]> {
    return openCollection(this.documents, 'groups/invites', groupId).query({});
  }

  /** Fails if the entry can't be read, so that a removed player doesn't get in because of a bad connection. */
  async readBlockEntry(transaction: Transaction, groupId: string): Promise<GroupBlockEntry | undefined> {
    const entries = openCollection(this.documents, 'groups/blocklist', groupId);
    return entries.read(await transaction.get(entries.document(this.playerId)));
  }

  /**
   * Changes memberships. `decide` gets the group, and is called again with the latest one if nothing can be changed, since
   * another player may have changed it at the same time, or while this phone was offline.
   */
  async changeMemberships<Refusal extends string>(
    groupId: string,
    decide: Decide<Refusal>,
  ): Promise<'done' | 'denied' | Refusal> {
    const outcome = await transactInGroup<'done' | 'unchanged' | 'denied' | Refusal>(
      this.documents,
      groupId,
      async (transaction, found) => {
        const group = await found;
        const steps = await decide(group, transaction);
        if (typeof steps === 'string') return steps;
        if (!group) return 'denied';
        const changes = new Map([...steps].filter(([id, to]) => membershipIn(group, id) !== to));
        const invites = openCollection(this.documents, 'groups/invites', groupId);
        const isAllowed = async ([id, to]: readonly [string, Membership]) => {
          const isInvited = membershipIn(group, id) === 'invited';
          const invite = isInvited ? invites.read(await transaction.get(invites.document(id))) : undefined;
          return mayChangeMembership(group, this.playerId, id, to, invite);
        };
        // Many old invitations may be withdrawn together, so they are read at once. One by one would take too long.
        if ((await Promise.all([...changes].map(isAllowed))).includes(false)) return 'denied';
        if (withMemberships(group, changes).memberIds.length === 0) {
          // The last member's group is deleted when they leave, unless somebody joins.
          const latest = this.groups.read(await transaction.get(this.groups.document(groupId)));
          if (latest?.memberIds.length !== 1) return 'unchanged';
        }
        this.storeMemberships(transaction, group, changes);
        return changes.size > 0 ? 'done' : 'unchanged';
      },
      (first) => first !== 'done',
    );
    return outcome === 'unchanged' ? 'done' : outcome;
  }

  async updateGroup(groupId: string, changes: FieldChanges<StoredOf<'groups'>>): Promise<void> {
    await this.write(async (transaction) => {
      transaction.update(this.groups.document(groupId), changes);
    });
  }

  /** Changes a setting that only concerns the player. Not in a transaction, so that the phone shows it at once. */
  setOwnSetting(
    groupId: string,
    setting: 'chatMuteSettings' | 'groupArchiveSettings',
    value: boolean,
  ): Promise<void> {
    return this.groups.update(groupId, { settings: { [setting]: { [this.playerId]: value } } });
  }

  noteVisit(groupId: string): Promise<void> {
    const members = openCollection(this.documents, 'groups/members', groupId);
    return members.update(this.playerId, { lastSeen: serverTime() });
  }

  async deleteGroup(groupId: string): Promise<void> {
    await this.write(async (transaction) => {
      transaction.delete(this.groups.document(groupId));
    });
  }

  write<Answer>(run: (transaction: Transaction) => Promise<Answer>): Promise<Answer> {
    return this.documents.transaction(run, { timeout: writeTimeout });
  }

  private storeMemberships(transaction: Transaction, group: Group, changes: MembershipChanges): void {
    if (changes.size === 0) return;
    const path = this.groups.document(group.id);
    const after = withMemberships(group, changes);
    if (after.memberIds.length === 0) {
      transaction.delete(path);
      return;
    }
    // Only these players, since others may come and go at the same time.
    const lists = (change: (list: (typeof idLists)[number]) => WriteValue) =>
      Object.fromEntries(idLists.map((list) => [list, change(list)]));
    const ids = [...changes.keys()];
    transaction.update<AnyFields>(
      path,
      lists((list) => arrayRemove(...ids.filter((id) => !after[list].includes(id)))),
    );
    transaction.update<AnyFields>(
      path,
      lists((list) => arrayUnion(...ids.filter((id) => after[list].includes(id)))),
    );
    for (const [playerId, to] of changes) {
      const from = membershipIn(group, playerId);
      recordStep(transaction, { groupId: group.id, actorId: this.playerId, playerId, from, to });
    }
  }
}
