import type { GameModel } from '../data/games/GameModel';
import { gameTurnText } from '../data/games/gameTurnText';
import { GameUnreadBadge } from '../games/chat/GameChatButton';
import { PlayerAvatar } from '../profile/PlayerAvatar';
import { useBloc } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { formatLastActivity } from './homeLists';
import styles from './rows.module.css';
import { StreakChip } from './StreakChip';

interface GameListRowProps {
  readonly game: GameModel;
  readonly onOpen: (game: GameModel) => void;
}

/** One game in the home lists. The face opens the player, the rest the game. */
export function GameListRow({ game: model, onOpen }: GameListRowProps) {
  const { game, players } = useBloc(model);
  const isKnown = Object.keys(players).length > 0;
  return (
    <div className={styles.row}>
      <span className={styles.face}>
        <PlayerAvatar playerId={model.opponentId} size={52} showOnline source={game?.type} />
        <GameUnreadBadge game={model} />
      </span>
      <SoundButton className={styles.open} onTap={() => onOpen(model)}>
        <span className={styles.middle}>
          <span className={styles.name}>{isKnown ? model.opponentName : 'Loading...'}</span>
          <span className={styles.turn} data-mine={model.isMyTurn || undefined}>
            {gameTurnText(game, model.playerId)}
          </span>
        </span>
        <span className={styles.right}>
          {game && formatLastActivity(game.updatedAt.toDate())}
          <StreakChip streak={game?.streak ?? 0} />
        </span>
      </SoundButton>
    </div>
  );
}
