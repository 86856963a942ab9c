import { useRef, useState } from 'react';
import type { EventRecord } from '../records/events/EventRecord';
import { PraisedTitle, type PraisedTitleHandle } from '../ui/celebration/PraisedTitle';
import type { Praise } from '../ui/celebration/PraiseImage';
import { ResultStage, StageRays } from '../ui/celebration/ResultStage';
import { ResultTurnCard, type ResultTurnCardHandle } from '../ui/celebration/ResultTurnCard';
import type { Choreography } from '../ui/motion/Choreography';
import { startConfetti } from '../ui/motion/confetti';
import { DelayedRender } from '../ui/motion/DelayedRender';
import { motions } from '../ui/motion/motions';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { useChoreography } from '../ui/motion/useChoreography';
import { EventCompleteView } from './EventCompleteView';
import type { LevelResult } from './EventGuess';
import styles from './LevelCompleteOverlay.module.css';
import { LevelSummaryCard } from './LevelSummaryCard';
import { MilestoneBar, tokensPerLevel } from './MilestoneBar';
import { MysteryBoxReveal, type MysteryBoxRevealHandle } from './MysteryBoxReveal';

interface LevelCompleteOverlayProps {
  readonly event: EventRecord;
  readonly result: LevelResult;
  readonly onContinue: () => void;
  readonly onLeave: () => void;
}

const confettiTime = 3000;
const stampTime = 400;
const finalPause = 1600;
/** Praise by the number of tokens won. */
const praises: readonly Praise[] = ['bravo', 'smartyPaints', 'fantastic', 'scrawlicious'];

/** Celebrates a guessed level: its tokens, the boxes that they open, and the next level or the end of the event. */
export function LevelCompleteOverlay({ event, result, onContinue, onLeave }: LevelCompleteOverlayProps) {
  const { previousTokens, tokensEarned, levelsCompleted, milestones, eventReward } = result;
  const praise = useRef<PraisedTitleHandle>(null);
  const card = useRef<RevealHandle>(null);
  const milestoneBar = useRef<RevealHandle>(null);
  const boxes = useRef<(MysteryBoxRevealHandle | null)[]>([]);
  const continueCard = useRef<ResultTurnCardHandle>(null);
  const [landed, setLanded] = useState(0);
  const [isOver, setOver] = useState(false);

  const celebrate = async (scene: Choreography) => {
    await praise.current?.play(scene);
    scene.own(startConfetti(confettiTime, 'top'));
    void milestoneBar.current?.show();
    await scene.step(card.current?.show());
    for (let token = 1; token <= Math.min(tokensEarned, tokensPerLevel); token++) {
      setLanded(token);
      await scene.wait(stampTime / 2);
      scene.sound('audio/box_open.mp3', -1);
      await scene.wait(stampTime / 2);
    }
    if (milestones.length === 0) return;
    await scene.wait(2 * stampTime);
    await scene.step(card.current?.hide());
    void milestoneBar.current?.hide({ delay: 400 });
    for (const [at, { index }] of milestones.entries()) {
      if (at > 0) await scene.step(boxes.current[at - 1]?.hide());
      await boxes.current[at]?.play(
        scene,
        milestoneBar.current?.element?.querySelector(`[data-box="${index}"]`),
      );
    }
  };
  useChoreography(async (scene) => {
    await scene.wait(300);
    scene.hurryOnTap();
    try {
      await celebrate(scene);
    } finally {
      // Shows the way on even if the celebration fails.
      if (eventReward) void scene.wait(finalPause).then(() => setOver(true));
      else await continueCard.current?.show();
    }
  });

  if (isOver && eventReward) {
    return (
      <ResultStage label="Event complete">
        <EventCompleteView event={event} reward={eventReward} onLeave={onLeave} />
      </ResultStage>
    );
  }
  return (
    <ResultStage label="Right guess">
      <DelayedRender by={50}>
        <StageRays />
      </DelayedRender>
      <div className={styles.column}>
        <PraisedTitle ref={praise} praise={praises[tokensEarned]}>
          You guessed the drawing correctly
        </PraisedTitle>
        <div className={styles.middle}>
          <Reveal ref={card}>
            <DelayedRender by={150}>
              <LevelSummaryCard event={event} result={result} landed={landed} />
            </DelayedRender>
          </Reveal>
          <DelayedRender by={500}>
            {milestones.map(({ index, reward }, at) => (
              <MysteryBoxReveal
                key={index}
                ref={(box) => {
                  boxes.current[at] = box;
                }}
                tier={index}
                reward={reward}
              />
            ))}
          </DelayedRender>
        </div>
        <Reveal ref={milestoneBar} motion={motions.fade} className={styles.road}>
          <DelayedRender by={250}>
            <MilestoneBar event={event} tokens={previousTokens + landed} opened={result.openedBoxes} />
          </DelayedRender>
        </Reveal>
        {!eventReward && (
          <DelayedRender by={100}>
            <ResultTurnCard
              ref={continueCard}
              message=""
              label={`LEVEL ${levelsCompleted + 1}`}
              onContinue={onContinue}
            />
          </DelayedRender>
        )}
      </div>
    </ResultStage>
  );
}
