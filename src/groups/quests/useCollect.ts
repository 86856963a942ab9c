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

/** Returns a function that collects the reward of a goal, one at a time. `collected` is the reward to show. */
export function useCollect<Kind extends Goal>(group: Group) {
  const isRunning = useRef(false);
  const [isBusy, setBusy] = useState(false);
  const [collected, setCollected] = useState<CollectedReward<Kind>>();
  const collect = async (goal: Kind) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    try {
      const reward = await service(GroupGoals).collectReward(group.id, goal);
      if (reward === 'over') showToast('This reward is not waiting any more.');
      else if (reward === 'failed') showToast('That did not work. Your reward is still waiting.');
      else {
        setCollected({ goal, reward });
        logGoal('reward', group, goal, reward).catch((error) =>
          console.error('An event about a reward could not be logged', error),
        );
      }
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  return { collect, isBusy, collected };
}
