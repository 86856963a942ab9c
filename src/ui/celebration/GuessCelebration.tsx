import { type ReactNode, useRef } from 'react';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { LevelUpCard, type LevelUpCardHandle } from '../levels/LevelUpCard';
import { XpPanel, type XpPanelHandle } from '../levels/XpPanel';
import type { Choreography } from '../motion/Choreography';
import { startConfetti } from '../motion/confetti';
import { DelayedRender } from '../motion/DelayedRender';
import { motions } from '../motion/motions';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import { useChoreography } from '../motion/useChoreography';
import { screenSize } from '../units';
import styles from './GuessCelebration.module.css';
import { PraisedTitle, type PraisedTitleHandle } from './PraisedTitle';
import { ResultStage, StageFigure, StageRays, stageContent } from './ResultStage';
import { ResultTurnCard, type ResultTurnCardHandle, type TurnCardTexts } from './ResultTurnCard';
import { StreakPageCounter, type StreakPageCounterHandle } from './StreakPageCounter';

/** What a right guess has won besides experience, and how it is counted. */
export interface Prize {
  /** Shown below the streak. */
  readonly banner: ReactNode;
  /** The balance that the prize is added to, in the upper right corner. */
  readonly balance: ReactNode;
  /** Shows the banner and adds the prize to the balance. */
  award(scene: Choreography): Promise<void>;
  /** Shows the experience in the banner. Returns the element that its drops fly from. */
  showXp(): Element | null | undefined;
  /** Called after a level-up, which may have brought something as well. */
  onLevelUp?(): void;
  /** Called last, before the Continue button appears. */
  finish?(scene: Choreography): Promise<void>;
}

interface GuessCelebrationProps {
  readonly title: ReactNode;
  readonly streak: { readonly before: number; readonly after: number; readonly label?: string };
  readonly prize: Prize;
  readonly progress?: ProgressResult;
  /** Texts of the card with the Continue button. */
  readonly next: TurnCardTexts;
  readonly onContinue: () => unknown;
}

const fadeTime = 300;
const confettiTime = 5000;

/** Celebrates a guessed word step by step and ends with the Continue button. A tap skips the pauses. */
export function GuessCelebration({
  title,
  streak,
  prize,
  progress,
  next,
  onContinue,
}: GuessCelebrationProps) {
  const content = useRef<RevealHandle>(null);
  const praise = useRef<PraisedTitleHandle>(null);
  const counter = useRef<StreakPageCounterHandle>(null);
  const xpPanel = useRef<XpPanelHandle>(null);
  const levelUp = useRef<LevelUpCardHandle>(null);
  const turnCard = useRef<ResultTurnCardHandle>(null);
  const gained = progress?.gained ?? 0;

  const celebrate = async (scene: Choreography) => {
    await praise.current?.play(scene);
    // Not earlier, since some parts aren't rendered yet.
    scene.hurryOnTap();
    const { width, height } = screenSize();
    const page = counter.current;
    const pageWidth = page?.element?.clientWidth ?? 0;
    await scene.motion(page?.show({ x: -width / 2 - pageWidth / 2, y: height / 3 }));
    scene.own(startConfetti(confettiTime, 'top'));
    await prize.award(scene);

    if (gained > 0) {
      const xpIcon = prize.showXp();
      void xpPanel.current?.show();
      await scene.wait(1000);
      await scene.motion(xpPanel.current?.award(xpIcon, gained));
      await scene.wait(300);
    }
    if (levelUp.current) {
      scene.hurryOnTap();
      void content.current?.hide();
      await scene.step(levelUp.current.play(scene));
      await scene.wait(300);
      prize.onLevelUp?.();
      void content.current?.show();
    }
    await prize.finish?.(scene);
  };

  useChoreography(async (scene) => {
    await scene.wait(fadeTime);
    try {
      await celebrate(scene);
    } finally {
      // Shows the Continue button even if the celebration has failed.
      void content.current?.show();
      await turnCard.current?.show();
    }
  });

  return (
    <ResultStage label="Right guess">
      <Reveal ref={content} shown motion={motions.fade} className={stageContent}>
        <DelayedRender by={50}>
          <StageRays />
        </DelayedRender>
        <DelayedRender by={150}>
          <StageFigure name="pencilo" />
        </DelayedRender>
        <div className={styles.middle}>
          <PraisedTitle ref={praise} streak={streak.after}>
            {title}
          </PraisedTitle>
          <div className={styles.gap} />
          <div className={styles.streak}>
            <DelayedRender by={300}>
              <StreakPageCounter ref={counter} {...streak} />
            </DelayedRender>
          </div>
          <div className={styles.banner}>
            <DelayedRender by={500}>{prize.banner}</DelayedRender>
          </div>
          <div className={styles.card}>
            <DelayedRender by={100}>
              <ResultTurnCard ref={turnCard} {...next} onContinue={onContinue} />
            </DelayedRender>
          </div>
        </div>
        <div className={styles.balance}>
          <DelayedRender by={200}>{prize.balance}</DelayedRender>
        </div>
        {progress && gained > 0 && (
          <div className={styles.xp}>
            <DelayedRender by={700}>
              <XpPanel ref={xpPanel} level={progress.level} xp={progress.xp} />
            </DelayedRender>
          </div>
        )}
      </Reveal>
      {progress?.reward && (
        <DelayedRender by={800}>
          <LevelUpCard ref={levelUp} result={progress} />
        </DelayedRender>
      )}
    </ResultStage>
  );
}
