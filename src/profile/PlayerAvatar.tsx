import type { ReactNode } from 'react';
import type { GameType } from '../records/GameData';
import { playerDisplayName } from '../records/PlayerRecord';
import { isSpotlightLive } from '../records/SpotlightEntry';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { SoundButton } from '../ui/buttons/SoundButton';
import { hideCoachOverlay } from '../ui/coachOverlay';
import { appNavigator } from '../ui/navigation/Navigator';
import styles from './avatar.module.css';
import { sideStyle } from './PlaceholderAvatar';
import { PlayerPhoto } from './PlayerPhoto';
import { showPlayerCard } from './StartGameCard';
import { useSpotlight } from './useSpotlight';

export interface PlayerAvatarProps {
  readonly playerId: string;
  /** The side in design pixels. */
  readonly size: number;
  readonly showOnline?: boolean;
  /** Shows whether the player has drawings in Spotlight. */
  readonly spotlightRing?: boolean;
  /** A tap does nothing when there is no Spotlight to open. */
  readonly cardDisabled?: boolean;
  /** What a tap does instead of showing the player's card. */
  readonly onTap?: () => void;
  /** How a game is started that comes of a tap. */
  readonly source?: GameType;
  /** Shown in place of the player's picture. */
  readonly children?: ReactNode;
}

/** A player's picture as a button: it opens their Spotlight, or else their card. */
export function PlayerAvatar({
  playerId,
  size,
  showOnline,
  spotlightRing = true,
  cardDisabled = false,
  onTap,
  source = 'unknown',
  children,
}: PlayerAvatarProps) {
  const ownId = service(OwnPlayer).playerId;
  const { entries, unseen } = useSpotlight(playerId);
  const ring = spotlightRing && entries.length > 0 ? (unseen > 0 ? 'new' : 'seen') : undefined;
  const opensNothing = entries.length === 0 && !onTap && (cardDisabled || playerId === ownId);

  const open = () => {
    hideCoachOverlay();
    if (entries.length === 0) return onTap ? onTap() : showPlayerCard(playerId, source);
    if (entries.some(({ entry }) => isSpotlightLive(entry))) {
      void appNavigator.push('/spotLight', [playerId, unseen, source]);
    }
  };
  const inner = children ?? <PlayerPhoto playerId={playerId} size={size - 4} showOnline={showOnline} />;
  if (opensNothing) {
    return (
      <span className={styles.ring} data-ring={ring} style={sideStyle(size)}>
        {inner}
      </span>
    );
  }
  return (
    <SoundButton
      label={`Open ${playerDisplayName(service(Players).cachedPlayer(playerId)) || 'player'}`}
      className={styles.ring}
      style={sideStyle(size)}
      onTap={open}
    >
      <span className={styles.ring} data-ring={ring}>
        {inner}
      </span>
    </SoundButton>
  );
}
