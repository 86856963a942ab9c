import { PlayerPhoto } from '../profile/PlayerPhoto';
import { IconAvatar } from '../profile/SpecialAvatars';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { VersusHeader, versusAvatarSize } from './VersusHeader';

interface VersusPlayersProps {
  /** Undefined while an opponent is being searched. */
  readonly opponentId?: string;
  readonly opponentName: string;
  readonly opponentLevel?: number;
}

/** The versus screen of the signed-in player and an opponent. */
export function VersusPlayers({ opponentId, opponentName, opponentLevel }: VersusPlayersProps) {
  const { playerId, currentPlayer } = service(OwnPlayer);
  return (
    <VersusHeader
      ownAvatar={<PlayerPhoto playerId={playerId} size={versusAvatarSize} />}
      opponentAvatar={
        opponentId ? (
          <PlayerPhoto playerId={opponentId} size={versusAvatarSize} />
        ) : (
          <IconAvatar size={versusAvatarSize} />
        )
      }
      opponentName={opponentName}
      ownLevel={currentPlayer.user.level ?? 0}
      opponentLevel={opponentLevel}
    />
  );
}
