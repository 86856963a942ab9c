import { newGroupRecord } from '../../src/data/groups/createGroup';
import { isGroupFull } from '../../src/data/groups/groupLimits';
import {
  idListsOf,
  type Membership,
  membershipIn,
  successorIn,
  withMemberships,
} from '../../src/data/groups/membershipRules';
import { recordStep } from '../../src/data/groups/recordStep';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type Group, groupShape } from '../../src/records/groups/Group';
import { groupMemberShape } from '../../src/records/groups/GroupMember';
import type { OpenCommit } from '../documents/Commits';
import { readable } from '../documents/rules/readable';
import type { FunctionTopic, Reacting } from '../functions/Functions';
import { isRobot, robotList } from './robotList';

const [doodle, inky, crayon, pixel, wobble, noodle] = robotList.map(({ id }) => id);

/** Groups of robots that players can join. The first robot is the owner. */
const ownGroups = [
  {
    name: 'Night Owls',
    description: 'Robots who never sleep, and whoever stays up.',
    players: [inky, doodle, pixel],
  },
  { name: 'Crayon Crew', description: 'Easy words, bright colors.', players: [crayon, wobble] },
  {
    name: 'Ink Pirates',
    description: 'We draw treasure maps. And cats.',
    players: [noodle, pixel, crayon, inky],
  },
];
type GroupPlan = (typeof ownGroups)[number];

const firstIdOf = ({ name }: GroupPlan): string => `house-${name.toLowerCase().replace(' ', '-')}`;

export function openFirstGroups(documents: OpenCommit): void {
  for (const plan of ownGroups) openGroup(documents, plan, 1);
}

function openGroup(documents: OpenCommit, plan: GroupPlan, number: number): void {
  const isFirst = number === 1;
  const id = isFirst ? firstIdOf(plan) : `${firstIdOf(plan)}-${number}`;
  if (documents.get(documentPath('groups', id))) return;
  const { description, players } = plan;
  const name = isFirst ? plan.name : `${plan.name} ${number}`;
  const [owner = '', ...others] = players;
  const group = newGroupRecord(id, owner, { type: 'public', name, description, minLevelToJoin: 2 });
  documents.set(documentPath('groups', id), groupShape.write(group));
  recordStep(documents, { groupId: id, actorId: owner, playerId: owner, from: 'outsider', to: 'owner' });
  for (const player of others) joinGroup(documents, id, player ?? '');
}

/**
 * Opens another group when one is full. Many players join and never come back, and few can create public groups, so
 * newcomers would soon find none to join.
 */
export function openNextGroup({ path, after, afterwards }: Reacting<'groups'>): void {
  const [, firstId, number = 1] = /^(.+?)(?:-(\d+))?$/.exec(path[1]!) ?? [];
  const plan = ownGroups.find((candidate) => firstIdOf(candidate) === firstId);
  if (!plan || !after || !isGroupFull(groupShape.read(after))) return;
  afterwards(({ documents }) => openGroup(documents, plan, Number(number) + 1));
}

/** Makes a robot a member, unless the group is full. */
export function joinGroup(documents: OpenCommit, groupId: string, playerId: string): void {
  const group = groupShape.read(documents.get(documentPath('groups', groupId)));
  if (isGroupFull(group)) return;
  const after = withMemberships(group, new Map([[playerId, 'member']]));
  documents.update(documentPath('groups', groupId), idListsOf(after));
  const from = membershipIn(group, playerId);
  recordStep(documents, { groupId, actorId: playerId, playerId, from, to: 'member' });
}

/**
 * Hands a group that robots have inherited to a person, or deletes it if there is none. Robots accept invitations
 * within seconds, so they have mostly been members for longest when the owner leaves.
 */
export const robotInheritance: FunctionTopic = {
  reactions: [
    {
      on: 'groups',
      run: ({ path, documents, afterwards }) => {
        if (inheritedGroup(documents, path[1]!)) afterwards((scope) => handOver(scope.documents, path[1]!));
      },
    },
  ],
};

/** Returns the group if robots have inherited it. */
function inheritedGroup(documents: OpenCommit, groupId: string): Group | undefined {
  const stored = documents.get(documentPath('groups', groupId));
  const group = stored && readable(() => groupShape.read(stored));
  return group?.ownerIds.every(isRobot) && !isRobot(group.creator) ? group : undefined;
}

function handOver(documents: OpenCommit, groupId: string): void {
  const group = inheritedGroup(documents, groupId);
  if (!group) return;
  const members = documents
    .query({ collection: collectionPath('groups/members', groupId) })
    .map(({ data }) => groupMemberShape.read(data));
  const people = { ...group, memberIds: group.memberIds.filter((id) => !isRobot(id)) };
  const heir = successorIn(people, '', members);
  if (!heir) {
    documents.delete(documentPath('groups', groupId));
    return;
  }
  const roles = new Map<string, Membership>(group.ownerIds.map((id) => [id, 'member']));
  const after = withMemberships(group, roles.set(heir, 'owner'));
  documents.update(documentPath('groups', groupId), idListsOf(after));
}
