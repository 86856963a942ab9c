import { useMemo } from 'react';
import type { GameType } from '../records/GameData';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { appNavigator } from '../ui/navigation/Navigator';
import { useClose } from '../ui/overlays/useClose';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import styles from './SpotlightPeek.module.css';

const most = 3;

interface SpotlightPeekProps {
  readonly playerId: string;
  readonly source: GameType;
}

/** What somebody shows around, small below their card. A tap closes the card and opens it. */
export function SpotlightPeek({ playerId, source }: SpotlightPeekProps) {
  const close = useClose();
  const entries = useStream(
    useMemo(() => service(SpotlightService).liveSpotlightEntriesOf(playerId), [playerId]),
    [],
  );
  if (entries.length === 0 || appNavigator.isOnTop('/spotLight')) return null;
  const ownId = service(OwnPlayer).playerId;
  const unseen = entries.filter(({ entry }) => !(ownId in entry.viewers)).length;
  return (
    <SoundButton
      label="Open Spotlight"
      className={styles.peek}
      onTap={() => {
        close();
        void appNavigator.push('/spotLight', [playerId, unseen, source]);
      }}
    >
      {entries.slice(0, most).map(({ id, entry }) => (
        <span key={id}>
          <DrawingThumb drawingKey={entry.drawingId} />
        </span>
      ))}
    </SoundButton>
  );
}
