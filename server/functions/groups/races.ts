import { increment } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import {
  contributionOf,
  isEnoughFor,
  raceLeaders,
  raceMembers,
  rankPlayers,
} from '../../../src/data/groups/goalRules';
import { documentPath } from '../../../src/records/documentPath';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import { raceRewardClaimShape } from '../../../src/records/groups/GroupReward';
import { type WeeklyRace, weeklyRaceShape } from '../../../src/records/groups/Quest';
import { endOfWeek, racePoints, raceReward } from '../../content/goals';
import type { OpenCommit } from '../../documents/Commits';
import { isRobot } from '../../robots/robotList';
import { postGroupEvent, sendInboxMessage } from './news';
import { presentGoal, setPresentGoal } from './presentGoals';

/** Starts a race if the group has none. It is locked until the group has enough members. */
export function ensureRace(documents: OpenCommit, group: Group): void {
  const raceId = presentGoal(documents, group.id, 'weeklyRace');
  if (!raceId) {
    beginRace(documents, group, documents.newId());
    tellStart(documents, group);
    return;
  }
  const path = documentPath('groups/weeklyRace', group.id, raceId);
  if (!hasRunners(group) || !documents.get(path)?.isLocked) return;
  documents.update(path, { isLocked: false });
  tellStart(documents, group);
}

const hasRunners = ({ memberIds }: Group) => memberIds.length >= raceMembers;

function tellStart(documents: OpenCommit, group: Group): void {
  if (hasRunners(group)) postGroupEvent(documents, group.id, 'weeklyRaceStarted', {});
}

function beginRace(documents: OpenCommit, group: Group, raceId: string): void {
  const race: WeeklyRace = {
    raceId,
    rewardPoints: racePoints,
    isActive: true,
    isLocked: !hasRunners(group),
    startTime: documents.now,
    endTime: Timestamp.fromMillis(endOfWeek(documents.now.toMillis())),
    playerContribution: {},
    result: undefined,
  };
  documents.set(documentPath('groups/weeklyRace', group.id, raceId), weeklyRaceShape.write(race));
  setPresentGoal(documents, group.id, 'weeklyRace', { goalId: raceId, dueAt: race.endTime });
}

/**
 * Adds points to the current race and returns its id. Robots don't take part: they guess whatever nobody else does, and
 * would win against people who mostly draw.
 */
export function countForRace(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  points: number,
): string | undefined {
  const raceId = presentGoal(documents, groupId, 'weeklyRace');
  if (raceId && !isRobot(playerId)) {
    const path = documentPath('groups/weeklyRace', groupId, raceId);
    documents.update(path, { playerContribution: { [playerId]: increment(points) } });
  }
  return raceId;
}

/** Tells players that they have taken or lost the lead. */
export function followLead(documents: OpenCommit, groupId: string, old: WeeklyRace, race: WeeklyRace): void {
  if (race.isLocked || !race.isActive) return;
  const [before, now] = [raceLeaders(old), raceLeaders(race)];
  const [leader] = now;
  if (!leader || now.length > 1 || before.includes(leader)) return;
  // The leader may only have changed because others have left.
  if (contributionOf(race, leader) <= contributionOf(old, leader)) return;
  const rankedPlayers = Object.values(race.playerContribution).filter((points) => points > 0).length;
  const news = { groupId, rankedPlayers };
  sendInboxMessage(documents, leader, 'weeklyRacePosition', { ...news, rankUp: true, opponentId: undefined });
  const members = documents.get(documentPath('groups', groupId))?.memberIds;
  for (const id of before) {
    if (!Array.isArray(members) || !members.includes(id)) continue;
    sendInboxMessage(documents, id, 'weeklyRacePosition', { ...news, rankUp: false, opponentId: leader });
  }
}

export function endRace(documents: OpenCommit, groupId: string, raceId: string): void {
  const path = documentPath('groups/weeklyRace', groupId, raceId);
  const [data, stored] = [documents.get(documentPath('groups', groupId)), documents.get(path)];
  if (!data || !stored?.isActive) return;
  const [group, race] = [groupShape.read(data), weeklyRaceShape.read(stored)];
  if (race.isLocked || raceLeaders(race).length === 0) {
    // Without any points there is no result, so the same race starts again.
    beginRace(documents, group, raceId);
    return;
  }
  const runners = rankPlayers(race).filter(({ points }) => isEnoughFor(race, points));
  // Those who have left keep their rank, and don't lower the others' prizes.
  const rewarded = runners.filter(({ playerId }) => group.memberIds.includes(playerId));
  const newRaceId = documents.newId();
  const rewardedPlayers = Object.fromEntries(rewarded.map(({ playerId }) => [playerId, false]));
  // The time for collecting rewards starts now, even if the race is ended late.
  const endTime = documents.now;
  const ended = { ...race, isActive: false, endTime, result: { newRaceId, rewardedPlayers } };
  documents.set(path, weeklyRaceShape.write(ended));
  for (const { playerId, rank } of rewarded) {
    const reward = raceReward(rank, runners.length, documents.now);
    documents.set(
      [...path, 'rewards', playerId],
      raceRewardClaimShape.write({ claimed: false, data: reward }),
    );
    const news = { groupId, groupName: group.name, raceId, nextRaceId: newRaceId };
    sendInboxMessage(documents, playerId, 'weeklyRaceReward', { ...news, expiryTime: reward.expireAt });
  }
  postGroupEvent(documents, groupId, 'weeklyRaceCompleted', { topRankHolders: raceLeaders(race) });
  beginRace(documents, group, newRaceId);
  tellStart(documents, group);
}
