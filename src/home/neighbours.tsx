import { picture } from '../ui/pictures/picture';
import { playerColor } from '../ui/playerColor';

export function PlayerPhoto({ playerId, size }: { playerId: string; size: number; showOnline?: boolean }) {
  const s = `calc(${size} * var(--u))`;
  return (
    <span
      style={{
        display: 'block',
        flex: 'none',
        width: s,
        height: s,
        borderRadius: `calc(${size / 3} * var(--u))`,
        background: playerColor(playerId),
        border: '1.5px solid #fff',
      }}
    >
      <img src={picture('avatar_face_image')} alt="" style={{ width: '100%', height: '100%' }} />
    </span>
  );
}
export const PlayerAvatar = PlayerPhoto;
export const PlaceholderAvatar = ({ size }: { size: number }) => <PlayerPhoto playerId="x" size={size} />;
export const HomeLevelBadge = (_: { size: number }) => <span>Level 1</span>;
export const HeaderCoinBalance = () => <span>248</span>;
