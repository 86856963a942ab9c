import type { GameModel } from '../../data/games/GameModel';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { useBloc } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { LongText } from '../../ui/frame/LongText';
import styles from './games.module.css';

interface GameTurnTileProps {
  readonly game: GameModel;
  readonly turn: string;
  /** Says in one word what a tap does. */
  readonly action: string;
  readonly showOnline?: boolean;
  readonly onTap: () => unknown;
}

/** A game as a card. */
export function GameTurnTile({ game, turn, action, showOnline, onTap }: GameTurnTileProps) {
  useBloc(game);
  return (
    <SoundButton className={styles.tile} onTap={onTap}>
      <PlayerPhoto playerId={game.opponentId} size={60} showOnline={showOnline} />
      <span className={styles.name}>
        <LongText>{game.opponentName}</LongText>
      </span>
      <span className={styles.turn}>
        <FitText>{turn}</FitText>
      </span>
      <span className={styles.action}>
        <FitText>{action}</FitText>
      </span>
    </SoundButton>
  );
}
