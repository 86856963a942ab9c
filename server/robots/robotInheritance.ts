import {
  idListsOf,
  type Membership,
  successorIn,
  withMemberships,
} from '../../src/data/groups/membershipRules';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type Group, groupShape } from '../../src/records/groups/Group';
import { groupMemberShape } from '../../src/records/groups/GroupMember';
import type { OpenCommit } from '../documents/Commits';
import { readable } from '../documents/rules/readable';
import type { FunctionTopic, Reacting } from '../functions/Functions';
import { isRobot } from './robotList';

/**
 * Hands a group that robots have inherited to a person, or deletes it if there is none. Robots accept invitations
 * within seconds, so they have mostly been members for longest when the owner leaves.
 */
export const robotInheritance: FunctionTopic = {
  reactions: [
    { on: 'groups', run: look },
    { on: 'groups/slots', run: look },
  ],
};

function look({ path, documents, afterwards }: Reacting<'groups'> | Reacting<'groups/slots'>): void {
  const groupId = path[1]!;
  if (inheritedGroup(documents, groupId)) afterwards((scope) => handOver(scope.documents, groupId));
}

/** Returns the group if robots have inherited it. */
function inheritedGroup(documents: OpenCommit, groupId: string): Group | undefined {
  const stored = documents.get(documentPath('groups', groupId));
  const group = stored && readable(() => groupShape.read(stored));
  return group?.ownerIds.every(isRobot) && !isRobot(group.creator) ? group : undefined;
}

function handOver(documents: OpenCommit, groupId: string): void {
  const path = documentPath('groups', groupId);
  const group = inheritedGroup(documents, groupId);
  if (!group) return;
  const members = documents.query({ collection: collectionPath('groups/members', groupId) });
  const people = { ...group, memberIds: group.memberIds.filter((id) => !isRobot(id)) };
  const heir = successorIn(
    people,
    '',
    members.map(({ data }) => groupMemberShape.read(data)),
  );
  if (!heir) {
    documents.delete(path);
    return;
  }
  const roles = new Map<string, Membership>([
    ...group.ownerIds.map((id) => [id, 'member'] as const),
    [heir, 'owner'],
  ]);
  documents.update(path, idListsOf(withMemberships(group, roles)));
}
