import type { StoredMap } from '../../../src/backend/Documents';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { groupShape } from '../../../src/records/groups/Group';
import { questShape, weeklyRaceShape } from '../../../src/records/groups/Quest';
import { where } from '../../../src/records/where';
import type { OpenCommit } from '../../documents/Commits';
import { readable } from '../../documents/rules/readable';
import type { FunctionScope, FunctionTopic, Reacting } from '../Functions';
import { clearGroup } from './clearGroup';
import { dueGoals, takeDueGoal } from './presentGoals';
import { endQuest, ensureQuest } from './quests';
import { endRace, ensureRace, followLead } from './races';

function followGroup({ after, documents }: Reacting<'groups'>): void {
  const group = after && readable(() => groupShape.read(after));
  if (!group) return;
  ensureRace(documents, group);
  ensureQuest(documents, group);
}

/** Ends a quest as soon as its goal is reached. Runs after all points of a drawing are counted. */
function followQuest({ path, before, after, documents }: Reacting<'groups/quest'>): void {
  if (!after) return;
  const { questId, isActive, questScore, goal } = questShape.read(after);
  if (isActive && questScore >= goal) endQuest(documents, path[1]!, questId);
  dropMessages(documents, 'questId', questId, collectedBy(before, after));
}

function followRace({ path, before, after, documents }: Reacting<'groups/weeklyRace'>): void {
  if (!after) return;
  const race = weeklyRaceShape.read(after);
  if (before) followLead(documents, path[1]!, weeklyRaceShape.read(before), race);
  const players = collectedBy(before, after);
  dropMessages(documents, 'raceId', race.raceId, players);
  for (const id of players) {
    documents.update(documentPath('groups/weeklyRace/rewards', path[1]!, path[3]!, id), { claimed: true });
  }
}

const rewardedIn = (goal: StoredMap | undefined) =>
  ((goal?.result as StoredMap | null | undefined)?.rewardedPlayers ?? {}) as StoredMap;

const collectedBy = (before: StoredMap | undefined, after: StoredMap): string[] =>
  Object.entries(rewardedIn(after)).flatMap(([id, isCollected]) =>
    isCollected === true && rewardedIn(before)[id] === false ? [id] : [],
  );

/** Deletes the messages about a reward that was collected. */
function dropMessages(
  documents: OpenCommit,
  field: 'questId' | 'raceId',
  goalId: string,
  players: readonly string[],
): void {
  for (const playerId of players) {
    const query = {
      collection: collectionPath('inbox'),
      where: [where('inbox', 'playerId', '==', playerId)],
    };
    for (const { path, data } of documents.query(query)) {
      if (data[field] === goalId && String(data.type).endsWith('Reward')) documents.delete(path);
    }
  }
}

/** Ends a quest or race whose time is over. For a deleted group, goes on with clearing it. */
function endGoal({ documents }: FunctionScope, id: string): void {
  const goal = takeDueGoal(documents, id);
  if (!goal) return;
  const { kind, groupId, goalId } = goal;
  if (!documents.get(documentPath('groups', groupId))) clearGroup(documents, groupId);
  else
    documents.attempt(`Ending ${id}`, () =>
      (kind === 'quest' ? endQuest : endRace)(documents, groupId, goalId),
    );
}

export const endingGoals = 'end quests and races';

/** Starts, counts, ends and rewards quests and weekly races. */
export const goals: FunctionTopic = {
  reactions: [
    { on: 'groups', run: followGroup },
    { on: 'groups/quest', run: followQuest },
    { on: 'groups/weeklyRace', run: followRace },
  ],
  jobs: [
    {
      name: endingGoals,
      everySeconds: 10,
      due: dueGoals,
      run: endGoal,
    },
  ],
};
