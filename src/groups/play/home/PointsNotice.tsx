import { useRef } from 'react';
import { useNamesInText } from '../../../chat/useNames';
import { flyIn } from '../../../ui/motion/flyIn';
import type { Motion } from '../../../ui/motion/motions';
import { motions } from '../../../ui/motion/motions';
import { play } from '../../../ui/motion/play';
import { useChoreography } from '../../../ui/motion/useChoreography';
import { picture } from '../../../ui/pictures/picture';
import { playSound } from '../../../ui/playSound';
import { compactNumber, pluralize } from '../../../ui/text';
import { guessersText, type WonPoints } from './groupNews';
import styles from './PointsNotice.module.css';

const curtain: Motion = {
  frames: [{ translate: '0 -100%' }, { translate: '0 0' }],
  duration: 400,
  easing: 'ease-out',
};
const swell: Motion = { frames: [{ scale: '1' }, { scale: '1.1' }, { scale: '1' }], duration: 200 };
const gems = 6;

interface PointsNoticeProps {
  readonly news: WonPoints;
  /** Called when points reach the tile. `left` is the share that is still flying, from 0 to 1. */
  readonly onArrive: (left: number) => void;
  readonly onEnd: () => void;
}

/**
 * Shows the points that the player's drawings have won in the meantime; they fly into the race or quest that they
 * count for. Ends by itself after 4 seconds.
 */
export function PointsNotice({ news, onArrive, onEnd }: PointsNoticeProps) {
  const { points, racePoints, questPoints, guesserIds, drawings } = news;
  const nameOf = useNamesInText(guesserIds);
  const veil = useRef<HTMLDivElement>(null);
  const chip = useRef<HTMLDivElement>(null);
  const words = useRef<HTMLParagraphElement>(null);

  useChoreography(async (scene) => {
    void scene.play(veil, curtain);
    void scene.play(words, motions.rise, { delay: 250 });
    await scene.play(chip, motions.pop, { delay: 100, duration: 400 });
    scene.sound('audio/point-hit.mp3');
    const [race, quest] = veil.current?.parentElement?.querySelectorAll('[data-goals] button') ?? [];
    // Points for a race that has ended may still count for the quest. Without a tile to count them, they stay here.
    const tile = racePoints > 0 ? race : questPoints > 0 ? quest : undefined;
    let arrived = 0;
    void flyIn({
      from: chip,
      to: tile,
      amount: gems,
      icon: picture('groups/group_points_icn'),
      size: 44,
      path: 'points',
      onArrive: (count) => {
        arrived += count;
        onArrive(1 - arrived / gems);
        playSound('audio/point_blast.mp3');
        // Not the button itself, which needs its scale to answer taps.
        void play(tile?.parentElement, swell);
      },
    });
    await scene.wait(3000);
    await scene.play(veil, motions.fadeOut, { duration: 400 });
    onEnd();
  });

  return (
    <div ref={veil} className={styles.veil} role="status">
      <div ref={chip} className={styles.points}>
        +{compactNumber(points)} Points
      </div>
      <p ref={words}>
        <b>{guessersText(guesserIds.map(nameOf).filter(Boolean))}</b>
        guessed your {pluralize('drawing', drawings)}
      </p>
    </div>
  );
}
