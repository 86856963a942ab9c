import { PlayerPhoto } from '../profile/PlayerPhoto';
import { showPlayerCard, waysToPlay } from '../profile/StartGameCard';
import { usePlayer } from '../profile/usePlayer';
import type { GameType } from '../records/GameData';
import { isEmptyPlayer, playerDisplayName, shownBadge, shownTitle } from '../records/PlayerRecord';
import { DepthButton } from '../ui/buttons/DepthButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { Chevron } from '../ui/decorations/Chevron';
import { badgeName, smallPicture } from '../ui/pictures/picture';
import { ellipsize } from '../ui/text';
import styles from './SpotlightPage.module.css';

interface AuthorProps {
  readonly playerId: string;
  /** Source of a game that the player starts from the artist's card. */
  readonly source: GameType;
}

interface AuthorCardProps extends AuthorProps {
  /** Pauses the page while the artist's card is open. */
  readonly during: (popup: Promise<unknown>) => Promise<void>;
}

/** Shows the artist of the drawing. */
export function AuthorCard({ playerId, source, during }: AuthorCardProps) {
  const player = usePlayer(playerId);
  return (
    <SoundButton className={styles.author} onTap={() => during(showPlayerCard(playerId, source))}>
      <PlayerPhoto playerId={playerId} size={46} />
      <span data-one-line className={styles.who}>
        {ellipsize(playerDisplayName(player), 24)}
        <small>
          Level {player.user.level ?? 0}&nbsp; | &nbsp;{shownTitle(player)}
        </small>
      </span>
      <img src={smallPicture(badgeName(shownBadge(player)))} alt="" />
      <Chevron />
    </SoundButton>
  );
}

export function PlayButton({ playerId, source }: AuthorProps) {
  const player = usePlayer(playerId);
  const { label, onPlay } = waysToPlay(player, source);
  return (
    <DepthButton
      className={styles.play}
      label={label}
      width="100%"
      height={48}
      disabled={isEmptyPlayer(player)}
      onTap={onPlay}
    />
  );
}
