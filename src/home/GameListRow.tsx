import type { GameModel } from '../data/games/GameModel';
import { gameTurnText } from '../data/games/gameTurnText';
import { useBloc } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { formatLastActivity } from './homeLists';
import { PlayerAvatar } from './neighbours';
import styles from './rows.module.css';
import { StreakChip } from './StreakChip';

interface GameListRowProps {
  readonly game: GameModel;
  readonly onOpen: (game: GameModel) => void;
}

/** One game in the home lists. */
export function GameListRow({ game: model, onOpen }: GameListRowProps) {
  const { game, players } = useBloc(model);
  const isMyTurn = model.isMyTurn;
  const known = players[model.opponentId] || Object.keys(players).length > 0;
  return (
    <SoundButton className={styles.row} onTap={() => onOpen(model)}>
      <PlayerAvatar playerId={model.opponentId} size={52} showOnline />
      <span className={styles.middle}>
        <span className={styles.name}>{known ? model.opponentName : 'Loading...'}</span>
        <span className={styles.turn} data-mine={isMyTurn || undefined}>
          {gameTurnText(game, model.playerId)}
        </span>
      </span>
      <span className={styles.right}>
        {game && formatLastActivity(game.updatedAt.toDate())}
        <StreakChip streak={game?.streak ?? 0} />
      </span>
    </SoundButton>
  );
}
