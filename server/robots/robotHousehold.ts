import { collectionPath, documentPath } from '../../src/records/documentPath';
import { noStats, type StatsData } from '../../src/records/StatsData';
import { newUserData, userDataToJson } from '../../src/records/UserData';
import { presenceNow, presenceShape } from '../../src/records/UserPresenceData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { askForDeletion, withdrawDeletion } from '../functions/deleteAccounts';
import type { FunctionTopic } from '../functions/Functions';
import { openFirstGroups, openNextGroup } from './robotGroups';
import { giveUpChance } from './robotGuess';
import { type Robot, robotList, robotTitle } from './robotList';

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
        openFirstGroups(documents);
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
