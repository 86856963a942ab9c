import { useEffect, useRef } from 'react';
import { contributionOf, type Goal, goalIdOf, isQuest } from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { logGoal } from './goalEvents';

/** Tells analytics, each once, which goals have begun, ended or come further while the group's home is open. */
export function useGoalChanges(group: Group, goals: readonly Goal[] | undefined): void {
  const seen = useRef(new Map<string, { readonly score: number; readonly isOver: boolean }>());
  const latest = useRef(group);
  latest.current = group;
  useEffect(() => {
    if (!goals) return;
    const isFirstLook = seen.current.size === 0;
    const { playerId } = service(OwnPlayer);
    for (const goal of goals) {
      const before = seen.current.get(goalIdOf(goal));
      const score = isQuest(goal) ? goal.questScore : contributionOf(goal, playerId);
      const isOver = goal.result !== undefined;
      seen.current.set(goalIdOf(goal), { score, isOver });
      if (isFirstLook) continue;
      const log = (step: 'new' | 'update' | 'complete') =>
        logGoal(step, latest.current, goal).catch((error) => console.error('A goal went unreported', error));
      if (!before) void log('new');
      else if (before.score !== score) void log('update');
      if (isOver && before && !before.isOver) void log('complete');
    }
  }, [goals]);
}
