import { useRef, useState } from 'react';
import type { Goal } from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import type { GroupReward } from '../../records/groups/GroupReward';
import { GroupGoals } from '../../registry/contracts/GroupGoals';
import { service } from '../../registry/services';
import { showToast } from '../../ui/overlays/toasts';
import { logGoal } from './goalEvents';

export interface CollectedReward<Kind extends Goal = Goal> {
  readonly goal: Kind;
  readonly reward: GroupReward;
}

/** Collects the reward of a goal, once. `collected` is the reward to show. */
export function useCollect<Kind extends Goal>(group: Group, goal: Kind) {
  const isRunning = useRef(false);
  const [claimed, setClaimed] = useState<Kind>();
  const [collected, setCollected] = useState<CollectedReward<Kind>>();
  const collect = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setClaimed(goal);
    const reward = await service(GroupGoals).collectReward(group.id, goal);
    if (reward === 'over' || reward === 'failed') {
      isRunning.current = false;
      setClaimed(undefined);
      showToast(
        reward === 'over'
          ? 'This reward is no longer available.'
          : 'That did not work. Your reward is still waiting.',
      );
      return;
    }
    setCollected({ goal, reward });
    logGoal('reward', group, goal, reward).catch((error) =>
      console.error('An event about a reward could not be logged', error),
    );
  };
  return {
    /** The goal as the page shows it: once claimed it doesn't change any more, until the reward covers the page. */
    shown: claimed ?? goal,
    isBusy: claimed !== undefined,
    collect,
    collected,
  };
}
