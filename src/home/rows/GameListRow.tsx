import type { GameModel } from '../../data/games/GameModel';
import { gameTurnText } from '../../data/games/gameTurnText';
import { GameUnreadBadge } from '../../games/chat/GameChatButton';
import list from '../../groups/membership/list.module.css';
import { PlayerAvatar } from '../../profile/PlayerAvatar';
import { useBloc } from '../../state/useBloc';
import { useTimePassed } from '../../state/useTimePassed';
import { ButtonFace } from '../../ui/buttons/ButtonFace';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LongText } from '../../ui/frame/LongText';
import { useToday } from '../../ui/useToday';
import { formatLastActivity } from './formatLastActivity';
import styles from './rows.module.css';
import { StreakChip } from './StreakChip';
import { isWatchable } from './waitsForPlayer';

interface GameListRowProps {
  readonly game: GameModel;
  readonly onOpen: (game: GameModel) => void;
}

/** Milliseconds. The record of an opponent who has left the game never comes. */
const nameTimeout = 4000;

/**
 * A game in home's lists. The avatar opens the player's Spotlight or card, the rest the game. In the archive the avatar
 * opens the game instead of the card.
 */
export function GameListRow({ game: model, onOpen }: GameListRowProps) {
  const { game } = useBloc(model);
  const today = useToday();
  const isLate = useTimePassed(nameTimeout);
  const isArchived = model.isGameArchivedByMe;
  const hasFilm = isWatchable(model) && !isArchived;
  return (
    <div className={styles.row} data-film={hasFilm || undefined}>
      <span className={styles.face}>
        <PlayerAvatar
          playerId={model.opponentId}
          size={52}
          showOnline
          source={game?.type}
          onTap={isArchived ? () => onOpen(model) : undefined}
        />
        {hasFilm && <PlayMark />}
        <GameUnreadBadge game={model} />
      </span>
      <SoundButton className={styles.open} onTap={() => onOpen(model)}>
        <span className={styles.middle}>
          <span className={list.name}>
            <LongText>{model.opponentPlayer || isLate ? model.opponentName : 'Loading...'}</LongText>
          </span>
          <span className={styles.turn} data-mine={model.isMyTurn || undefined}>
            <LongText>{gameTurnText(game, model.playerId)}</LongText>
          </span>
        </span>
        {hasFilm ? (
          <ButtonFace label="WATCH" className={styles.watch} />
        ) : (
          <span className={styles.right}>
            <LongText>{game && formatLastActivity(game.updatedAt.toDate(), today)}</LongText>
            <StreakChip streak={game?.streak ?? 0} />
          </span>
        )}
      </SoundButton>
    </div>
  );
}

function PlayMark() {
  return (
    <svg className={styles.play} viewBox="0 0 25 25" role="img" aria-label="To watch">
      <path d="M9.5 7.4v10.2a.8.8 0 0 0 1.2.7l8-5.1a.8.8 0 0 0 0-1.4l-8-5.1a.8.8 0 0 0-1.2.7Z" fill="#fff" />
    </svg>
  );
}
