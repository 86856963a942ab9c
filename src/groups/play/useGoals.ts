import { useMemo, useRef } from 'react';
import { followGoal, type Goal } from '../../data/groups/goalRules';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import { GroupGoals } from '../../registry/contracts/GroupGoals';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** Returns the group's latest quests, newest first, or undefined until they are loaded. */
export function useQuests(groupId: string): readonly Quest[] | undefined {
  const goals = service(GroupGoals);
  const quests = useMemo(() => goals.questsStream(groupId), [goals, groupId]);
  return useStream<readonly Quest[] | undefined>(quests, undefined);
}

export function useRaces(groupId: string): readonly WeeklyRace[] | undefined {
  const goals = service(GroupGoals);
  const races = useMemo(() => goals.racesStream(groupId), [goals, groupId]);
  return useStream<readonly WeeklyRace[] | undefined>(races, undefined);
}

/** Returns the current state of the goal for which a page was opened. */
export function useFollowed<Kind extends Goal>(goals: readonly Kind[] | undefined, first: Kind): Kind {
  const held = useRef(first);
  if (goals) held.current = followGoal(goals, held.current);
  return held.current;
}
