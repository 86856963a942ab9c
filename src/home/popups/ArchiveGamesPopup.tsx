import { useMemo, useState } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { GameUnreadBadge } from '../../games/chat/GameChatButton';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { PopupCloseButton } from '../../ui/buttons/PopupCloseButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LongText } from '../../ui/frame/LongText';
import { useClose } from '../../ui/overlays/useClose';
import { picture } from '../../ui/pictures/picture';
import { formatLastActivity } from '../rows/formatLastActivity';
import rows from '../rows/rows.module.css';
import { StreakChip } from '../rows/StreakChip';
import styles from './ArchiveGamesPopup.module.css';

interface ArchiveGamesPopupProps {
  readonly games: readonly GameModel[];
  readonly onArchive: (games: readonly GameModel[]) => void;
}

/**
 * Offers to archive games without any moves for a long time. All are selected at first; the player can deselect some.
 */
export function ArchiveGamesPopup({ games, onArchive }: ArchiveGamesPopupProps) {
  const close = useClose();
  const [chosen, setChosen] = useState(games);
  const bestFirst = useMemo(
    () => [...games].sort((one, other) => (other.game?.streak ?? 0) - (one.game?.streak ?? 0)),
    [games],
  );
  const toggle = (game: GameModel) =>
    setChosen(chosen.includes(game) ? chosen.filter((other) => other !== game) : [...chosen, game]);
  return (
    <div className={styles.page}>
      <section className={styles.card}>
        <PopupCloseButton className={styles.close} />
        <h2>Archive Games</h2>
        <p>Would you like us to archive these idle games?</p>
        <ul>
          {bestFirst.map((game) => (
            <li key={game.id}>
              <IdleGameRow game={game} isChosen={chosen.includes(game)} onTap={() => toggle(game)} />
            </li>
          ))}
        </ul>
        <DepthButton
          label={chosen.length > 0 ? `Archive (${chosen.length})` : 'Archive'}
          color={chosen.length > 0 ? 'primary' : 'secondary'}
          disabled={chosen.length === 0}
          width="100%"
          height={46}
          fontSize={20}
          onTap={() => {
            close();
            onArchive(chosen);
          }}
        />
      </section>
    </div>
  );
}

interface IdleGameRowProps {
  readonly game: GameModel;
  readonly isChosen: boolean;
  readonly onTap: () => void;
}

function IdleGameRow({ game: model, isChosen, onTap }: IdleGameRowProps) {
  const { game } = useBloc(model);
  return (
    <SoundButton className={styles.row} pressed={isChosen} onTap={onTap}>
      <span className={styles.tick}>
        <img src={picture('tick_img')} alt="" />
      </span>
      <span className={rows.face}>
        <PlayerPhoto playerId={model.opponentId} size={48} />
        <GameUnreadBadge game={model} />
      </span>
      <b>
        <LongText>{model.opponentName}</LongText>
      </b>
      <small>
        {game && formatLastActivity(game.updatedAt.toDate())}
        <StreakChip streak={game?.streak ?? 0} />
      </small>
    </SoundButton>
  );
}
