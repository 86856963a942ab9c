import { useEffect, useEffectEvent, useRef } from 'react';
import { nowMillis } from '../../backend/clock';
import {
  contributionOf,
  type Goal,
  type GoalStep,
  goalIdOf,
  goalSteps,
  goalToShow,
  isQuest,
} from '../../data/groups/goalRules';
import { isGroupMember } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { logGoal } from './goalEvents';

const reportedKey = 'reported_group_goals';
/** Length of the saved list, for all groups together. Older entries belong to goals that are no longer loaded. */
const maxReported = 100;

/** Returns true if this phone hasn't reported the step yet, and saves that it has now. */
function noteReported(step: GoalStep, goal: Goal): boolean {
  const preferences = service(PreferenceStore);
  const reported = preferences.readStringListPreference(reportedKey) ?? [];
  const mark = `${step} ${goalIdOf(goal)}`;
  if (reported.includes(mark)) return false;
  void preferences.setStringListPreference(reportedKey, [...reported, mark].slice(-maxReported));
  return true;
}

/**
 * Reports the progress of the group's goals to the analytics while its home is open. Steps that happened earlier are
 * reported once. Home reports the points of the goal that it shows when it opens, too.
 */
export function useGoalChanges(group: Group, goals: readonly Goal[] | undefined): void {
  const scores = useRef(new Map<string, number>());
  /** The latest report. The next one waits for it, since some have to load a reward first. */
  const latest = useRef(Promise.resolve());
  const report = useEffectEvent((goals: readonly Goal[]) => {
    const { playerId } = service(OwnPlayer);
    if (!isGroupMember(group, playerId)) return;
    const log = (step: GoalStep | 'update', goal: Goal) => {
      latest.current = latest.current
        .then(() => logGoal(step, group, goal))
        .catch((error) => console.error('An event about a goal could not be logged', error));
    };
    for (const [step, goal] of goalSteps(goals, playerId, nowMillis())) {
      if (noteReported(step, goal)) log(step, goal);
    }
    const shown = goalToShow(goals, playerId, nowMillis());
    for (const goal of goals) {
      const score = isQuest(goal) ? goal.questScore : contributionOf(goal, playerId);
      const before = scores.current.get(goalIdOf(goal)) ?? (goal === shown ? 0 : score);
      scores.current.set(goalIdOf(goal), score);
      // Home has already moved on to the next quest.
      const isLeft = isQuest(goal) && !goal.isActive && shown !== undefined && goal !== shown;
      if (before !== score && !isLeft) log('update', goal);
    }
  });
  useEffect(() => {
    if (goals) report(goals);
  }, [goals]);
}
