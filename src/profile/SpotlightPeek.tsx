import type { GameType } from '../records/GameData';
import { SoundButton } from '../ui/buttons/SoundButton';
import { appNavigator } from '../ui/navigation/Navigator';
import { useCloseAnd } from '../ui/overlays/useClose';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import styles from './SpotlightPeek.module.css';
import { useSpotlight } from './useSpotlight';

const maxShown = 3;

interface SpotlightPeekProps {
  readonly playerId: string;
  readonly source: GameType;
}

/** Small previews of a player's Spotlight below the player's card. A tap closes the card and opens Spotlight. */
export function SpotlightPeek({ playerId, source }: SpotlightPeekProps) {
  const closeAnd = useCloseAnd();
  const { entries, unseen } = useSpotlight(playerId);
  if (entries.length === 0 || appNavigator.isOnTop('/spotLight')) return null;
  return (
    <SoundButton
      label="Open Spotlight"
      className={styles.peek}
      onTap={closeAnd(() => void appNavigator.push('/spotLight', [playerId, unseen, source]))}
    >
      {entries.slice(0, maxShown).map(({ id, entry }) => (
        <span key={id}>
          <DrawingThumb drawingKey={entry.drawingId} />
        </span>
      ))}
    </SoundButton>
  );
}
