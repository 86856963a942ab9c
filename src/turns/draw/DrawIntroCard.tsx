import { useEffect } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { useBloc } from '../../state/useBloc';
import { useTimePassed } from '../../state/useTimePassed';
import { FitText } from '../../ui/frame/FitText';
import { LongText } from '../../ui/frame/LongText';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import styles from './DrawIntroCard.module.css';

/** Milliseconds until the card has faded out. The player can draw half a second earlier. */
const showTime = 2500;

/** Shows what to draw and for whom, then fades out. */
export function DrawIntroCard({ word, game }: { word: string; game: GameModel }) {
  useBloc(game);
  useEffect(() => playSound('audio/drawing_screen_pops.mp3'), []);
  const isOver = useTimePassed(showTime);
  if (isOver) return null;
  return (
    <div className={styles.dim}>
      <div className={styles.card}>
        <img src={picture('pencil_graphic')} alt="" />
        <p>You are drawing</p>
        <FitText className={styles.word}>{word.toUpperCase()}</FitText>
        <p className={styles.recipient}>
          <LongText>{`for ${game.opponentName}`}</LongText>
        </p>
      </div>
    </div>
  );
}
