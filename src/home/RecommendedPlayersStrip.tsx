import { sideStyle } from '../profile/PlaceholderAvatar';
import { PlayerAvatar } from '../profile/PlayerAvatar';
import { usePlayerName } from '../profile/PlayerName';
import { StartGameCard } from '../profile/StartGameCard';
import { isPlayerOnline, type PlayerRecord } from '../records/PlayerRecord';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openCreateGame, startGameWithPlayer } from '../services/games/gameNavigation';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { showPopup } from '../ui/overlays/showPopup';
import styles from './RecommendedPlayersStrip.module.css';

interface RecommendedPlayersStripProps {
  /** While they are loading, empty cards keep their place. */
  readonly players: readonly PlayerRecord[] | undefined;
  readonly title: string;
  /** Makes the title dark, for a light background. */
  readonly dark?: boolean;
}

/** With fewer players the strip is hidden. */
export const minPlayers = 4;
const emptyPlaces = Array.from({ length: minPlayers }, (_, place) => `empty ${place}`);
const photoSize = 66;
/** From this level on a tap opens the player's card; below it, a tap starts a game. */
const cardLevel = 3;

/** A scrolling row of players to start a game with. */
export function RecommendedPlayersStrip({ players, title, dark }: RecommendedPlayersStripProps) {
  if (players && players.length < minPlayers) return null;
  return (
    <section className={styles.strip} data-dark={dark || undefined}>
      <h2>{title}</h2>
      <div className={styles.list}>
        {players
          ? players.map((player) => <PlayerCard key={player.user.id} player={player} />)
          : emptyPlaces.map((place) => <EmptyCard key={place} />)}
      </div>
    </section>
  );
}

/** As high as a player's card, with any size of text. */
function EmptyCard() {
  return (
    <div className={styles.card} data-empty aria-hidden="true">
      <span style={sideStyle(photoSize)} />
      <b>&nbsp;</b>
      <small>&nbsp;</small>
      <strong>&nbsp;</strong>
    </div>
  );
}

function PlayerCard({ player }: { player: PlayerRecord }) {
  const name = usePlayerName(player.user.id);
  const start = () => startGameWithPlayer(player, 'recommended');
  const lookAt = () => {
    if ((service(OwnPlayer).currentPlayer.user.level ?? 0) < cardLevel) return start();
    showPopup(
      <StartGameCard
        player={player}
        source="recommended"
        label="START A GAME"
        onPlay={() => openCreateGame(player, 'recommended')}
      />,
    );
  };
  return (
    <div className={styles.card}>
      <PlayerAvatar
        playerId={player.user.id}
        size={photoSize}
        showOnline
        source="recommended"
        onTap={lookAt}
      />
      <SoundButton className={styles.play} onTap={start}>
        <b>
          <LongText>{name}</LongText>
        </b>
        <small>{isPlayerOnline(player) ? 'Online' : 'Recommended'}</small>
        <strong>PLAY</strong>
      </SoundButton>
    </div>
  );
}
