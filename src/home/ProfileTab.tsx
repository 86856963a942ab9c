import { LevelBadge } from '../profile/LevelBadge';
import { PlayerTitleBadge } from '../profile/PlayerTitleBadge';
import { playerDisplayName } from '../records/PlayerRecord';
import { noStats } from '../records/StatsData';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { DepthButton } from '../ui/buttons/DepthButton';
import { appNavigator } from '../ui/navigation/Navigator';
import styles from './ProfileTab.module.css';

/** Who the player is, and the way to the settings. */
export function ProfileTab() {
  const players = service(OwnPlayer);
  const player = useStream(players.currentPlayers, players.currentPlayer);
  const { user } = player;
  const { drawings, guessing, guessSuccess } = user.stats ?? noStats;
  return (
    <div className={styles.page}>
      <h1>PROFILE</h1>
      <section className={styles.card}>
        <LevelBadge playerId={players.playerId} size={110} level={user.level ?? 0} />
        <h2>{playerDisplayName(player)}</h2>
        <PlayerTitleBadge badge={user.badge} title={user.title} />
        <dl className={styles.counts}>
          <Count label="Drawings" value={drawings} />
          <Count label="Guesses" value={guessing} />
          <Count label="Guessed" value={guessSuccess} />
        </dl>
        <DepthButton label="SETTINGS" width="100%" onTap={() => void appNavigator.push('/settings', [])} />
      </section>
    </div>
  );
}

function Count({ label, value }: { label: string; value: number }) {
  return (
    <div>
      <dd>{value}</dd>
      <dt>{label}</dt>
    </div>
  );
}
