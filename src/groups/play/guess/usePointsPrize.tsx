import { useRef, useState } from 'react';
import { FtueProgressService, FtueStep } from '../../../registry/contracts/FtueProgressService';
import { service } from '../../../registry/services';
import type { Prize } from '../../../ui/celebration/GuessCelebration';
import { RewardBanner, type RewardBannerHandle } from '../../../ui/celebration/RewardBanner';
import type { Choreography } from '../../../ui/motion/Choreography';
import { GroupPointsTutorialBubble } from './GroupPointsTutorialBubble';
import { RacePointsTrophy, type RacePointsTrophyHandle } from './RacePointsTrophy';

interface WonPoints {
  /** Undefined unless the player was the first to solve it. */
  readonly won: number | undefined;
  readonly before: number;
  readonly xp: number;
}

/** The points part of a celebration. They fly into the trophy after everything else. */
export function usePointsPrize({ won, before, xp }: WonPoints): Prize {
  const banner = useRef<RewardBannerHandle>(null);
  const cup = useRef<RacePointsTrophyHandle>(null);
  const [onHeard, setOnHeard] = useState<() => void>();

  const explainPoints = async (scene: Choreography) => {
    const progress = service(FtueProgressService);
    if (progress.doneSteps.includes(FtueStep.groupPointsFtue)) return;
    await scene.step(new Promise<void>((resolve) => setOnHeard(() => resolve)));
    progress.markFtueStepDone(FtueStep.groupPointsFtue);
    setOnHeard(undefined);
  };
  return {
    banner: (
      <div style={{ position: 'relative' }}>
        <RewardBanner ref={banner} amount={won} unit="points" xp={xp} />
        {onHeard && <GroupPointsTutorialBubble onHeard={onHeard} />}
      </div>
    ),
    balance: won !== undefined && <RacePointsTrophy ref={cup} before={before} />,
    async award(scene) {
      await scene.step(banner.current?.show());
      await scene.wait(1800);
    },
    showXp() {
      void banner.current?.showXp();
      return banner.current?.xpIcon;
    },
    async finish(scene) {
      if (won === undefined) return;
      await scene.step(cup.current?.show());
      await scene.step(cup.current?.flyPoints(won, banner.current?.amountIcon));
      await explainPoints(scene);
    },
  };
}
