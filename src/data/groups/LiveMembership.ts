import type { Group } from '../../records/groups/Group';
import type { GroupInvite } from '../../records/groups/GroupMember';
import { TrackingEvent } from '../../records/tracking';
import type { GroupMembership, InviteOutcome, JoinOutcome } from '../../registry/contracts/GroupMembership';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { succeeds } from '../succeeds';
import type { GroupsRepository } from './GroupsRepository';
import { isBelowGroupLimit, isGroupFull } from './groupLimits';
import { isOverLimit } from './isOverLimit';
import type { LogGroupEvent } from './logGroupEvent';
import {
  isGroupMember,
  type JoinRefusal,
  joinRefusal,
  type Membership,
  type MembershipChanges,
  mayChangeMembership,
  membershipIn,
  roleIn,
  successorIn,
} from './membershipRules';
import { isOpenInvite } from './OwnGroups';

/** Old invitations withdrawn at once. Each changes three documents, and the backend refuses more than 500. */
const maxWithdrawn = 150;

export interface LiveMembershipOptions {
  readonly repository: GroupsRepository;
  readonly player: Pick<OwnPlayer, 'playerId' | 'currentPlayer'>;
  readonly groups: Pick<GroupsService, 'cachedPlayerGroups' | 'inviterIn'>;
  readonly log: LogGroupEvent;
}

export class LiveMembership implements GroupMembership {
  constructor(private readonly options: LiveMembershipOptions) {}

  async joinGroup(groupId: string): Promise<JoinOutcome> {
    const { repository } = this.options;
    const { playerId, level } = this;
    try {
      const own = await this.options.groups.cachedPlayerGroups();
      let before: Group | undefined;
      const outcome = await repository.changeMemberships<JoinRefusal>(groupId, async (group, transaction) => {
        before = group;
        if (group?.memberIds.includes(playerId)) return new Map();
        const blockEntry = await repository.readBlockEntry(transaction, groupId);
        const isBelowLimit = group !== undefined && isBelowGroupLimit(group.type, level, own);
        const refusal = joinRefusal(group, { playerId, level, isBelowLimit, blockEntry });
        return refusal ?? new Map([[playerId, 'member']]);
      });
      if (outcome === 'denied') return 'failed';
      if (outcome !== 'done') return outcome;
      this.options.log(TrackingEvent.joinGroup, before, {
        num_of_players: (before?.memberIds.length ?? 0) + 1,
      });
      return 'joined';
    } catch (error) {
      if (isOverLimit(error)) return 'limit';
      console.error(`Group ${groupId} could not be joined`, error);
      return 'failed';
    }
  }

  async declineGroupInvite(groupId: string): Promise<boolean> {
    const { playerId } = this;
    const inviter = this.options.groups.inviterIn(groupId);
    const group = await this.changeMemberships(groupId, (before) =>
      membershipIn(before, playerId) === 'invited' ? new Map([[playerId, 'removed']]) : new Map(),
    );
    this.options.log(TrackingEvent.rejectInviteGroup, group, { invited_by: inviter });
    return group !== undefined;
  }

  async leaveOrDeleteGroup(groupId: string): Promise<boolean> {
    const { playerId } = this;
    const group = await this.changeMemberships(groupId, async (before) => {
      // Somebody else was faster.
      if (membershipIn(before, playerId) === 'removed') return new Map();
      const steps = new Map<string, Membership>([[playerId, 'outsider']]);
      const isOnlyOwner = before.ownerIds.length === 1 && before.ownerIds[0] === playerId;
      if (!isOnlyOwner) return steps;
      // Needed to find the new owner. If the members can't be read, leaving fails and the player can try again;
      // otherwise any member might become the owner.
      const members = await this.options.repository.fetchMembers(groupId);
      const successor = successorIn(before, playerId, members);
      return successor ? steps.set(successor, 'owner') : steps;
    });
    return group !== undefined;
  }

  async sendGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome> {
    const { outcome, before } = await this.tryMemberships<'full'>(groupId, (group) => {
      const isIn = membershipIn(group, playerId) === 'invited' || isGroupMember(group, playerId);
      if (isIn) return new Map();
      return isGroupFull(group) ? 'full' : new Map([[playerId, 'invited']]);
    });
    if (outcome === 'done') this.options.log(TrackingEvent.inviteGroup, before, { invitee_id: playerId });
    return outcome;
  }

  async withdrawGroupInvite(groupId: string, playerId: string): Promise<InviteOutcome> {
    const { outcome } = await this.tryMemberships<never>(groupId, (group) =>
      membershipIn(group, playerId) === 'invited' ? new Map([[playerId, 'outsider']]) : new Map(),
    );
    return outcome;
  }

  async expiredInvitees(groupId: string): Promise<readonly string[]> {
    return (await this.expiredInvites(groupId)).map(({ playerId }) => playerId);
  }

  async clearOldGroupInvites(groupId: string): Promise<void> {
    const old = await this.expiredInvites(groupId);
    if (old.length === 0) return;
    await this.changeMemberships(groupId, (before) => {
      const own = old.filter(
        (invite) =>
          membershipIn(before, invite.playerId) === 'invited' &&
          mayChangeMembership(before, this.playerId, invite.playerId, 'outsider', invite),
      );
      return new Map(own.slice(0, maxWithdrawn).map(({ playerId }) => [playerId, 'outsider']));
    });
  }

  async kickFromGroup(groupId: string, playerId: string): Promise<boolean> {
    const group = await this.changeMemberships(groupId, () => new Map([[playerId, 'removed']]));
    const players = { affected_player: playerId, num_of_players: group?.memberIds.length };
    this.options.log(TrackingEvent.removePlayerGroup, group, players);
    return group !== undefined;
  }

  promoteToModerator = (groupId: string, playerId: string): Promise<boolean> =>
    this.changeRoles(groupId, new Map([[playerId, 'moderator']]));

  demoteModerator = (groupId: string, playerId: string): Promise<boolean> =>
    this.changeRoles(groupId, new Map([[playerId, 'member']]));

  transferGroupOwnership(groupId: string, playerId: string): Promise<boolean> {
    const roles: [string, Membership][] = [
      [this.playerId, 'member'],
      [playerId, 'owner'],
    ];
    return this.changeRoles(groupId, new Map(roles));
  }

  touchMemberLastSeen(groupId: string): void {
    void succeeds(this.options.repository.noteVisit(groupId), 'A visit to a group was not noted');
  }

  private async expiredInvites(groupId: string): Promise<readonly GroupInvite[]> {
    const invites = await this.options.repository.fetchInvites(groupId).catch(() => []);
    return invites.filter((invite) => !isOpenInvite(invite));
  }

  private get playerId(): string {
    return this.options.player.playerId;
  }

  private get level(): number {
    return this.options.player.currentPlayer.user.level ?? 0;
  }

  private async changeRoles(groupId: string, roles: MembershipChanges): Promise<boolean> {
    // A request that arrives late must not bring back a player who has left the group.
    const group = await this.changeMemberships(groupId, (before) =>
      isGroupMember(before, this.playerId) ? roles : 'denied',
    );
    for (const [playerId, role] of group ? roles : []) {
      const change = { old_role: roleIn(group!, playerId), new_role: role };
      this.options.log(TrackingEvent.changeRole, group, { affected_player: playerId, ...change });
    }
    return group !== undefined;
  }

  /** Returns the group before the change; undefined if nothing was changed. */
  private async changeMemberships(
    groupId: string,
    steps: (group: Group) => MembershipChanges | 'denied' | Promise<MembershipChanges>,
  ): Promise<Group | undefined> {
    const { outcome, before } = await this.tryMemberships<'denied'>(groupId, steps);
    return outcome === 'done' ? before : undefined;
  }

  /** Returns the outcome, and in `before` the group before the change. */
  private async tryMemberships<Refusal extends string>(
    groupId: string,
    steps: (group: Group) => MembershipChanges | Refusal | Promise<MembershipChanges | Refusal>,
  ): Promise<{ readonly outcome: 'done' | 'denied' | 'failed' | Refusal; readonly before?: Group }> {
    let before: Group | undefined;
    try {
      const outcome = await this.options.repository.changeMemberships<Refusal | 'failed'>(
        groupId,
        async (group) => {
          before = group;
          return group ? steps(group) : 'failed';
        },
      );
      return { outcome, ...(before && { before }) };
    } catch (error) {
      console.error(`Group ${groupId} could not be changed`, error);
      return { outcome: 'failed' };
    }
  }
}
