import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { PlayerAvatars } from '../registry/contracts/PlayerAvatars';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { playerColor } from '../ui/playerColor';
import styles from './avatar.module.css';
import { facePicture, sideStyle } from './PlaceholderAvatar';

export interface PlayerPhotoProps {
  readonly playerId: string;
  /** Width and height in design pixels. */
  readonly size: number;
  /** Shows a dot while the player is online. */
  readonly showOnline?: boolean;
  readonly whiteShadow?: boolean;
}

/** A player's picture, or a cartoon face without one. Not a button; use `PlayerAvatar` for that. */
export function PlayerPhoto({ playerId, size, showOnline, whiteShadow }: PlayerPhotoProps) {
  const address = usePhotoAddress(playerId);
  return (
    <span className={styles.avatar} style={sideStyle(size)}>
      <span
        className={`${styles.frame} ${whiteShadow ? styles.shadow : ''}`}
        style={{ background: playerColor(playerId) }}
      >
        <img className={styles.face} src={facePicture(playerId, size)} alt="" />
        {address && <Photo key={address} address={address} />}
      </span>
      {showOnline && <OnlineDot playerId={playerId} />}
    </span>
  );
}

/**
 * Covers the cartoon face when it has loaded, at once if the browser still has it. If it can't be loaded, the face stays
 * visible.
 */
export function Photo({ address }: { address: string }) {
  const [isLoaded, setLoaded] = useState(false);
  const image = useRef<HTMLImageElement>(null);
  useLayoutEffect(() => setLoaded(Boolean(image.current?.naturalWidth)), []);
  return (
    <img
      ref={image}
      className={styles.photo}
      src={address}
      alt=""
      data-loading={!isLoaded || undefined}
      onLoad={() => setLoaded(true)}
    />
  );
}

function OnlineDot({ playerId }: { playerId: string }) {
  return useIsOnline(playerId) ? <span className={styles.dot} role="img" aria-label="Online" /> : null;
}

export function usePhotoAddress(playerId: string): string {
  const avatars = service(PlayerAvatars);
  const addresses = useMemo(() => avatars.avatarStream(playerId), [avatars, playerId]);
  return useStream(addresses, avatars.cachedAvatarUrl(playerId) ?? '');
}

export function useIsOnline(playerId: string): boolean {
  const players = service(Players);
  const online = useMemo(() => players.playerOnlineStream(playerId), [players, playerId]);
  return useStream(online, false);
}
