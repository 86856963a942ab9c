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
  /** Width and height in design pixels. */
  readonly size: number;
  readonly showOnline?: boolean;
  /** Shows a ring if the player has drawings in Spotlight. */
  readonly spotlightRing?: boolean;
  /** A tap does nothing if the player has no drawings in Spotlight. */
  readonly cardDisabled?: boolean;
  /** Replaces opening the player's card. */
  readonly onTap?: () => void;
  /** Recorded as the type of a game that is started from here. */
  readonly source?: GameType;
  /** Replaces the player's picture. */
  readonly children?: ReactNode;
}

/** A player's picture as a button. Opens the player's Spotlight, or the player's card if that is empty. */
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
