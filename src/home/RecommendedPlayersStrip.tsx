import { isPlayerOnline, type PlayerRecord, playerDisplayName } from '../records/PlayerRecord';
import { startGameWithPlayer } from '../services/games/gameNavigation';
import { SoundButton } from '../ui/buttons/SoundButton';
import { PlayerAvatar } from './neighbours';
import styles from './RecommendedPlayersStrip.module.css';

interface RecommendedPlayersStripProps {
  readonly players: readonly PlayerRecord[];
  readonly title: string;
  /** For a title on light ground. */
  readonly dark?: boolean;
}

const fewest = 4;

/** Players to start a game with, side by side. */
export function RecommendedPlayersStrip({ players, title, dark }: RecommendedPlayersStripProps) {
  if (players.length < fewest) return null;
  return (
    <section className={styles.strip} data-dark={dark || undefined}>
      <h2>{title}</h2>
      <div className={styles.list}>
        {players.map((player) => (
          <SoundButton
            key={player.user.id}
            className={styles.card}
            onTap={() => startGameWithPlayer(player, 'recommended')}
          >
            <PlayerAvatar playerId={player.user.id} size={66} showOnline />
            <b>{playerDisplayName(player)}</b>
            <small>{isPlayerOnline(player) ? 'Online' : 'Recommended'}</small>
            <strong>PLAY</strong>
          </SoundButton>
        ))}
      </div>
    </section>
  );
}
