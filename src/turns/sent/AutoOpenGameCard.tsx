import { useEffect, useRef, useState } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { openGame } from '../../services/games/gameNavigation';
import { Choreography } from '../../ui/motion/Choreography';
import type { Motion } from '../../ui/motion/motions';
import { GameTurnTile } from './GameTurnTile';
import styles from './games.module.css';

const timeToRead = 8000;
const firstCount = 5;

/** The card shrinks a little, then grows. */
const pulse: Motion = {
  frames: [{ scale: '1' }, { scale: '0.7', offset: 0.5 }, { scale: '1.1' }],
  duration: 600,
};

/** The next game. Opens by itself if the player does nothing else. */
export function AutoOpenGameCard({ game }: { game: GameModel }) {
  const card = useRef<HTMLDivElement>(null);
  const [count, setCount] = useState<number>();

  useEffect(() => {
    const scene = new Choreography();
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
  }, [game]);

  return (
    <div ref={card} className={styles.next}>
      <GameTurnTile game={game} turn="Your Turn" action="PLAY" onTap={() => openGame(game)} />
      {count !== undefined && (
        <span className={styles.countdown} role="timer" aria-label={`Opens in ${count} seconds`}>
          <b key={count} data-stays={count === firstCount || count === 0 || undefined}>
            {count}
          </b>
        </span>
      )}
    </div>
  );
}
