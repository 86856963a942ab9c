import { newGroupRecord } from '../../src/data/groups/createGroup';
import { isGroupFull } from '../../src/data/groups/groupLimits';
import { idListsOf, membershipIn, withMemberships } from '../../src/data/groups/membershipRules';
import { recordStep } from '../../src/data/groups/recordStep';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { groupShape } from '../../src/records/groups/Group';
import { noStats, type StatsData } from '../../src/records/StatsData';
import { newUserData, userDataToJson } from '../../src/records/UserData';
import { presenceNow, presenceShape } from '../../src/records/UserPresenceData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { askForDeletion, withdrawDeletion } from '../functions/deleteAccounts';
import type { FunctionTopic, Reacting } from '../functions/Functions';
import { giveUpChance } from './robotGuess';
import { type Robot, robotList, robotTitle } from './robotList';

const [doodle, inky, crayon, pixel, wobble, noodle] = robotList.map(({ id }) => id);

/** Groups of robots that players can join. The first robot is the owner. */
const robotGroups = [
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

export const settlingIn = 'robots settle in';

/** Creates missing robots and their groups, and shows the robots as online. */
export const robotHousehold: FunctionTopic = {
  reactions: [{ on: 'groups', run: openNextGroup }],
  jobs: [
    {
      name: settlingIn,
      everySeconds: 600,
      run: ({ documents }) => {
        createRobots(documents);
        createRobotGroups(documents);
      },
    },
  ],
};

/**
 * Lets the robots go that have played here before. Their accounts are deleted like those of players, so they can come
 * back for a week.
 */
export const robotFarewell: FunctionTopic = {
  jobs: [{ name: 'robots leave', everySeconds: 600, run: ({ documents }) => dismissRobots(documents) }],
};

function dismissRobots(documents: OpenCommit): void {
  for (const { id } of robotList) {
    const isHere = documents.get(documentPath('users', id)) !== undefined;
    if (!isHere || documents.get(documentPath('deletion_requests', id))) continue;
    documents.set(documentPath('presence', id), presenceShape.write(presenceNow('offline')));
    askForDeletion(documents, id);
  }
}

function createRobots(documents: OpenCommit): void {
  for (const robot of robotList) {
    const { id } = robot;
    documents.set(documentPath('presence', id), presenceShape.write(presenceNow('online')));
    // Earlier releases created robots without statistics.
    if (!documents.get(documentPath('users', id))?.stats) createRobot(documents, robot);
    // Also if the deletion has begun, or it would go on with the new account and its games.
    if (documents.get(documentPath('deletion_requests', id))) withdrawDeletion(documents, id);
  }
}

function createRobot(documents: OpenCommit, { id, name, displayName, level, badge }: Robot): void {
  const namesakes = documents.query({
    collection: collectionPath('users'),
    where: [where('users', 'name', '==', name)],
    limit: 1,
  });
  const freeName = namesakes.some((user) => user.id !== id) ? id : name;
  const user = {
    ...newUserData(displayName, id, freeName, undefined),
    level,
    badge,
    title: robotTitle,
    stats: statsOfLevel(level),
  };
  documents.set(documentPath('users', id), userDataToJson(user));
}

/** Returns about what players have done when they reach a level. Robots keep these figures. */
function statsOfLevel(level: number): StatsData {
  const turns = Math.ceil(level ** 2 / 4);
  const guessSuccess = Math.round(turns * (1 - giveUpChance));
  return { ...noStats, drawings: turns, guessing: turns, drawingsReceived: turns, guessSuccess };
}

function createRobotGroups(documents: OpenCommit): void {
  for (const plan of robotGroups) createRobotGroup(documents, plan, 1);
}

type GroupPlan = (typeof robotGroups)[number];

const groupIdOf = ({ name }: GroupPlan): string => `house-${name.toLowerCase().replace(' ', '-')}`;

function createRobotGroup(documents: OpenCommit, plan: GroupPlan, number: number): void {
  const isFirst = number === 1;
  const id = isFirst ? groupIdOf(plan) : `${groupIdOf(plan)}-${number}`;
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
function openNextGroup({ path, after, afterwards }: Reacting<'groups'>): void {
  const [, firstId, number = 1] = /^(.+?)(?:-(\d+))?$/.exec(path[1]!) ?? [];
  const plan = robotGroups.find((candidate) => groupIdOf(candidate) === firstId);
  if (!plan || !after || !isGroupFull(groupShape.read(after))) return;
  afterwards(({ documents }) => createRobotGroup(documents, plan, Number(number) + 1));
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
