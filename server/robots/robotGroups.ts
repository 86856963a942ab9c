import { newGroupRecord } from '../../src/data/groups/createGroup';
import { isGroupFull } from '../../src/data/groups/groupLimits';
import { idListsOf, membershipIn, withMemberships } from '../../src/data/groups/membershipRules';
import { recordStep } from '../../src/data/groups/recordStep';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type Group, groupShape } from '../../src/records/groups/Group';
import { groupInviteShape } from '../../src/records/groups/GroupMember';
import { where } from '../../src/records/where';
import { attemptIn } from '../attempt';
import type { OpenCommit } from '../documents/Commits';
import type { FunctionTopic } from '../functions/Functions';
import { robotList } from './robotList';

const [doodle, inky, crayon, pixel, wobble, noodle] = robotList.map(({ id }) => id);

/** Groups of robots that players can join. The first robot is the owner. */
const robotGroups = [
  {
    name: 'Night Owls',
    description: 'Robots who never sleep, and whoever stays up.',
    players: [inky, doodle, pixel],
  },
  { name: 'Crayon Crew', description: 'Easy words, bright colours.', players: [crayon, wobble] },
  {
    name: 'Ink Pirates',
    description: 'We draw treasure maps. And cats.',
    players: [noodle, pixel, crayon, inky],
  },
];

/** Robots accept all invitations, so that a new player's group isn't empty, and have groups of their own. */
export function robotGroupLife(secondsToThink = 3): FunctionTopic {
  const acceptInvitations = (documents: OpenCommit) => {
    for (const [place, { id }] of robotList.entries()) {
      const invited = where('groups', 'invitedIds', 'array-contains', id);
      for (const { data } of documents.query({ collection: collectionPath('groups'), where: [invited] })) {
        const group = groupShape.read(data);
        const invite = documents.get(documentPath('groups/invites', group.id, id));
        const invitedAt = invite ? groupInviteShape.read(invite).invitedAt.toMillis() : 0;
        // Each robot waits a little longer than the one before, so that they join one by one.
        const delay = 1000 * secondsToThink * (1 + place / 4);
        if (documents.now.toMillis() - invitedAt >= delay && !isGroupFull(group)) join(documents, group, id);
      }
    }
  };
  return {
    jobs: [
      {
        name: 'accept invitations',
        everySeconds: 1,
        run: ({ documents }) =>
          attemptIn(documents, 'Robots and their invitations', () => acceptInvitations(documents)),
      },
      { name: 'found house groups', everySeconds: 10, run: ({ documents }) => createRobotGroups(documents) },
    ],
  };
}

function createRobotGroups(documents: OpenCommit): void {
  for (const { name, description, players } of robotGroups) {
    const id = `house-${name.toLowerCase().replace(' ', '-')}`;
    const [owner = '', ...others] = players;
    if (documents.get(documentPath('groups', id))) continue;
    const group = newGroupRecord(id, owner, { type: 'public', name, description, minLevelToJoin: 2 });
    documents.set(documentPath('groups', id), groupShape.write(group));
    recordStep(documents, { groupId: id, actorId: owner, playerId: owner, from: 'outsider', to: 'owner' });
    for (const player of others)
      join(documents, groupShape.read(documents.get(documentPath('groups', id))), player ?? '');
  }
}

function join(documents: OpenCommit, group: Group, playerId: string): void {
  const after = withMemberships(group, new Map([[playerId, 'member']]));
  documents.update(documentPath('groups', group.id), idListsOf(after));
  const from = membershipIn(group, playerId);
  recordStep(documents, { groupId: group.id, actorId: playerId, playerId, from, to: 'member' });
}
