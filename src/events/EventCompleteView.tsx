import { useRef } from 'react';
import type { EventRecord } from '../records/events/EventRecord';
import { type RewardContents, rewardItems } from '../records/RewardContents';
import { StageFigure, StageRays } from '../ui/celebration/ResultStage';
import { ResultTurnCard, type ResultTurnCardHandle } from '../ui/celebration/ResultTurnCard';
import { RewardColorPackTile } from '../ui/levels/RewardColorPackTile';
import { startConfetti } from '../ui/motion/confetti';
import { motions } from '../ui/motion/motions';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { useChoreography } from '../ui/motion/useChoreography';
import styles from './EventCompleteView.module.css';
import { EventTitle } from './EventImage';
import { RewardCountTile } from './RewardCountTile';

interface EventCompleteViewProps {
  readonly event: EventRecord;
  readonly reward: RewardContents;
  readonly onLeave: () => void;
}

const confettiTime = 200;

/** Shown after the last level of an event. */
export function EventCompleteView({ event, reward, onLeave }: EventCompleteViewProps) {
  const title = useRef<RevealHandle>(null);
  const label = useRef<RevealHandle>(null);
  const heading = useRef<RevealHandle>(null);
  const items = useRef<RevealHandle>(null);
  const swatches = useRef<RevealHandle>(null);
  const texts = useRef<RevealHandle>(null);
  const continueCard = useRef<ResultTurnCardHandle>(null);
  const counted = rewardItems(reward);

  useChoreography(async (scene) => {
    scene.sound('audio/ftue_born_artist.mp3');
    scene.own(startConfetti(confettiTime));
    void title.current?.show({ duration: 800 });
    await scene.wait(250);
    await scene.step(label.current?.show({ duration: 800 }));
    await scene.wait(500);
    void heading.current?.show();
    scene.sound('audio/ftue_bubble_pops.mp3', -1);
    await scene.step(items.current?.show());
    void swatches.current?.show();
    await scene.step(texts.current?.show());
    await scene.wait(1500);
    await continueCard.current?.show();
  });

  return (
    <>
      <StageRays />
      <StageFigure name="pencilo" />
      <div className={styles.column}>
        <Reveal ref={title} motion={motions.rise}>
          <EventTitle name={event.assets.titleImg} alt={event.title} className={styles.title} />
        </Reveal>
        <Reveal ref={label} motion={motions.rise} className={styles.label}>
          YOU COMPLETED THE EVENT!
        </Reveal>
        <div className={styles.reward}>
          <Reveal ref={heading} motion={motions.fade} className={styles.heading}>
            Event Reward
          </Reveal>
          {counted.length > 0 && (
            <Reveal ref={items} className={styles.items}>
              {counted.map((item) => (
                <RewardCountTile key={item.name} {...item} />
              ))}
            </Reveal>
          )}
          {reward.colorPack && (
            <RewardColorPackTile pack={reward.colorPack} isLabelled swatches={swatches} texts={texts} />
          )}
        </div>
        <ResultTurnCard ref={continueCard} message="" label="OKAY" onContinue={onLeave} />
      </div>
    </>
  );
}
