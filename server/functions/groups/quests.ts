import { increment } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { contributionOf, isEnoughFor, questMembers } from '../../../src/data/groups/goalRules';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import { type Quest, type QuestResult, questShape } from '../../../src/records/groups/Quest';
import { week } from '../../../src/state/durations';
import { questAfter, questRewards } from '../../content/goals';
import type { OpenCommit } from '../../documents/Commits';
import { isRobot } from '../../robots/robotList';
import { hangWonCanvases } from './canvasDocuments';
import { postGroupEvent, sendInboxMessage } from './news';
import { presentGoal, setPresentGoal } from './presentGoals';

/** Returns the number of members who were online in the last week. Robots always are, but leave most turns to players. */
function membersAround(documents: OpenCommit, { memberIds }: Group): number {
  const since = documents.now.toMillis() - week;
  return memberIds.filter((id) => {
    if (isRobot(id)) return false;
    const lastSeen = documents.get(documentPath('presence', id))?.last_seen;
    return lastSeen instanceof Timestamp && lastSeen.toMillis() > since;
  }).length;
}

function latestQuest(documents: OpenCommit, groupId: string): Quest | undefined {
  const [latest] = documents.query({
    collection: collectionPath('groups/quest', groupId),
    orderBy: [{ field: ['startTime'], descending: true }],
    limit: 1,
  });
  return latest && questShape.read(latest.data);
}

/** Starts a quest if the group has none and is large enough. */
export function ensureQuest(documents: OpenCommit, group: Group): void {
  if (!isLargeEnough(group) || presentGoal(documents, group.id, 'quest')) return;
  announceQuest(documents, group, latestQuest(documents, group.id));
}

const isLargeEnough = ({ memberIds }: Group) => memberIds.length >= questMembers;

function announceQuest(documents: OpenCommit, group: Group, last: Quest | undefined): Quest {
  const quest = beginQuest(documents, group, last, documents.newId());
  postGroupEvent(documents, group.id, 'questStarted', { tier: quest.questTier });
  return quest;
}

function beginQuest(documents: OpenCommit, group: Group, last: Quest | undefined, questId: string): Quest {
  const quest = questAfter(last, questId, membersAround(documents, group), documents.now);
  documents.set(documentPath('groups/quest', group.id, questId), questShape.write(quest));
  setPresentGoal(documents, group.id, 'quest', { goalId: questId, dueAt: quest.endTime });
  return quest;
}

export function countForQuest(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  points: number,
): void {
  const questId = presentGoal(documents, groupId, 'quest');
  if (!questId) return;
  documents.update(documentPath('groups/quest', groupId, questId), {
    questScore: increment(points),
    playerContribution: { [playerId]: increment(points) },
  });
}

/** Ends a quest, won or not, and starts the next one. */
export function endQuest(documents: OpenCommit, groupId: string, questId: string): void {
  const path = documentPath('groups/quest', groupId, questId);
  const [data, stored] = [documents.get(documentPath('groups', groupId)), documents.get(path)];
  if (!data || !stored?.isActive) return;
  const [group, quest] = [groupShape.read(data), questShape.read(stored)];
  // Robots go on for a while when everybody else has stopped.
  const isPlayed = Object.keys(quest.playerContribution).some((id) => !isRobot(id));
  const isWon = isPlayed && quest.questScore >= quest.goal;
  const rewarded = isWon ? group.memberIds.filter((id) => hasHelped(quest, id)) : [];
  const rewards = isWon ? questRewards(quest, documents.now) : undefined;
  const result: QuestResult = {
    goalAchieved: isWon,
    expired: !isWon,
    nextQuestId: undefined,
    nextQuestTier: undefined,
    canvasReward: rewards?.canvasReward,
    playerReward: rewards?.playerReward,
    rewardedPlayers: Object.fromEntries(rewarded.map((id) => [id, false])),
  };
  const ended = { ...quest, isActive: false, result };
  if (!isPlayed && isLargeEnough(group)) {
    // The next quest takes the place of this one, and there is nothing to tell.
    beginQuest(documents, group, ended, questId);
    return;
  }
  const { questTier: tier } = quest;
  if (rewards) {
    const { expireAt } = rewards.playerReward;
    postGroupEvent(documents, groupId, 'questCompleted', { tier, rewardedPlayers: rewarded, expireAt });
    if (rewards.canvasReward) {
      const { count, drawings } = rewards.canvasReward;
      hangWonCanvases(documents, groupId, count, drawings);
      postGroupEvent(documents, groupId, 'questCanvasAdded', { count, canvasDrawings: drawings });
    }
  } else postGroupEvent(documents, groupId, 'questGoalNotAchieved', { tier });

  setPresentGoal(documents, groupId, 'quest', undefined);
  const next = isLargeEnough(group) ? announceQuest(documents, group, ended) : undefined;
  const following = { nextQuestId: next?.questId, nextQuestTier: next?.questTier };
  documents.set(path, questShape.write({ ...ended, result: { ...result, ...following } }));
  if (!rewards) return;
  const about = { groupId, groupName: group.name };
  const expiryTime = rewards.playerReward.expireAt;
  for (const id of rewarded) {
    const news = { ...about, questId, nextQuestId: next?.questId, expiryTime, tier };
    sendInboxMessage(documents, id, 'questReward', news);
    sendInboxMessage(documents, id, 'questCompleted', about);
  }
}

const hasHelped = (quest: Quest, playerId: string): boolean =>
  !isRobot(playerId) && isEnoughFor(quest, contributionOf(quest, playerId));
