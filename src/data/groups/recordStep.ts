import { type DocumentPath, serverTime, type WriteMap } from '../../backend/Documents';
import type { FieldChanges } from '../../backend/FieldChanges';
import { Timestamp } from '../../backend/Timestamp';
import { documentPath } from '../../records/documentPath';
import {
  emptyGroupMember,
  type GroupMember,
  groupBlockEntryShape,
  groupInviteShape,
  groupMemberShape,
} from '../../records/groups/GroupMember';
import type { Membership } from './membershipRules';

export interface Step {
  readonly groupId: string;
  /** The player who makes the change. */
  readonly actorId: string;
  readonly playerId: string;
  readonly from: Membership;
  readonly to: Membership;
}

/** A batch or transaction, on the phone or in the backend. */
interface Writes {
  set(path: DocumentPath, data: WriteMap): unknown;
  update<Stored>(path: DocumentPath<Stored>, changes: FieldChanges<NoInfer<Stored>>): unknown;
  delete(path: DocumentPath): unknown;
}

type Role = 'owner' | 'moderator' | 'member';
const isRole = (membership: Membership): membership is Role =>
  ['owner', 'moderator', 'member'].includes(membership);

export const newGroupMember = (playerId: string, role: Role): GroupMember => ({
  ...emptyGroupMember,
  playerId,
  role,
  status: 'joined',
  joinedAt: Timestamp.now(),
});

function blockTypeOf({ actorId, playerId, from, to }: Step): 'kicked' | 'rejected' | 'left' | undefined {
  if (to === 'removed') return actorId === playerId ? 'rejected' : 'kicked';
  return to === 'outsider' && isRole(from) ? 'left' : undefined;
}

/** Updates the documents below a group (members, invites, blocklist) to match a change in its lists of players. */
export function recordStep(batch: Writes, step: Step): void {
  const { groupId, actorId, playerId, from, to } = step;
  const now = Timestamp.now();
  const member = documentPath('groups/members', groupId, playerId);
  const invite = documentPath('groups/invites', groupId, playerId);
  const blockEntry = documentPath('groups/blocklist', groupId, playerId);

  if (!isRole(to)) batch.delete(member);
  else if (!isRole(from)) batch.set(member, groupMemberShape.write(newGroupMember(playerId, to)));
  else {
    batch.update(member, { role: to, roleChangedAt: serverTime() });
  }

  if (to !== 'invited') batch.delete(invite);
  else {
    const invitation = { playerId, invitedBy: actorId, role: 'member', invitedAt: now } as const;
    batch.set(invite, groupInviteShape.write(invitation));
  }

  const type = blockTypeOf(step);
  if (!type) batch.delete(blockEntry);
  else {
    const blockedBy = type === 'kicked' ? actorId : undefined;
    const entry = { playerId, type, blockedAt: now, blockedBy, reason: undefined } as const;
    batch.set(blockEntry, groupBlockEntryShape.write(entry));
  }
}
