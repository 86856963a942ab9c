import { type RefObject, useEffect, useRef, useState } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { openGame } from '../../services/games/gameNavigation';
import { Choreography } from '../../ui/motion/Choreography';
import type { Motion } from '../../ui/motion/motions';
import { pluralize } from '../../ui/text';
import { GameTurnTile } from './GameTurnTile';
import styles from './games.module.css';

const timeToRead = 8000;
const firstCount = 5;

/** The card shrinks a little, then grows. */
const pulse: Motion = {
  frames: [{ scale: '1' }, { scale: '0.7', offset: 0.5 }, { scale: '1.1' }],
  duration: 600,
};

interface YourTurnCardProps {
  readonly game: GameModel;
  /** Opens the game after a countdown. */
  readonly opensItself: boolean;
}

/**
 * A game in which it is the player's turn. Its button stays the same element when the countdown is stopped: the touch
 * that stops it may be a tap on that button, which would otherwise be lost.
 */
export function YourTurnCard({ game, opensItself }: YourTurnCardProps) {
  const card = useRef<HTMLDivElement>(null);
  return (
    <div ref={card} className={styles.next}>
      <GameTurnTile game={game} turn="Your Turn" action="PLAY" onTap={() => openGame(game)} />
      {opensItself && <Countdown card={card} game={game} />}
    </div>
  );
}

interface CountdownProps {
  readonly card: RefObject<HTMLElement | null>;
  readonly game: GameModel;
}

function Countdown({ card, game }: CountdownProps) {
  const [count, setCount] = useState<number>();

  useEffect(() => {
    const scene = new Choreography();
    scene.own(() => card.current?.style.removeProperty('scale'));
    void scene.run(async () => {
      await scene.wait(timeToRead);
      setCount(firstCount);
      await scene.wait(800);
      for (let left = firstCount - 1; left >= 0; left--) {
        setCount(left);
        await scene.wait(left === 0 ? 500 : 1000);
      }
      await scene.play(card, pulse);
      openGame(game);
    });
    return () => scene.close();
  }, [card, game]);

  if (count === undefined) return null;
  return (
    <span
      className={styles.countdown}
      role="timer"
      aria-label={`Opens in ${count} ${pluralize('second', count)}`}
    >
      <b key={count} data-stays={count === firstCount || count === 0 || undefined}>
        {count}
      </b>
    </span>
  );
}
