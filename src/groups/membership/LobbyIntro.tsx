import type { CSSProperties } from 'react';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { usePlayerName } from '../../profile/PlayerName';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useBackHandler } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import { groupSummary } from './groupSummary';
import styles from './LobbyIntro.module.css';

/** Where each face of a hand stands, how far it is turned, and when it comes. */
const fans: readonly (readonly (readonly [x: number, y: number, degrees: number, delay: number])[])[] = [
  [[0, 0, 0, 0]],
  [
    [-25, 0, -10, 0],
    [25, 0, 10, 300],
  ],
  [
    [-50, 8, -15, 0],
    [0, 0, 0, 450],
    [50, 8, 15, 300],
  ],
  [
    [-75, 12, -15, 0],
    [-25, 0, -10, 450],
    [25, 0, 10, 300],
    [75, 12, 15, 600],
  ],
  [
    [-100, 25, -20, 0],
    [-50, 8, -15, 450],
    [0, 0, 0, 300],
    [50, 8, 15, 750],
    [100, 25, 20, 600],
  ],
];

/** Brings the members together while the group's home gets ready. */
export function LobbyIntro({ group }: { group: Group }) {
  useBackHandler(() => true);
  const creatorName = usePlayerName(group.creator);
  const fan = fans[Math.min(group.memberIds.length, fans.length) - 1] ?? [];
  return (
    <div className={styles.intro} role="status" aria-label={`Getting ready: ${group.name}`}>
      <img className={styles.band} src={picture('battle_screen_bg')} alt="" />
      <img className={styles.title} src={picture('battle_lets_scrawlix_title')} alt="" />
      <div className={styles.fan}>
        {fan.map(([x, y, degrees, delay], index) => (
          <span
            key={group.memberIds[index]}
            style={
              {
                '--x': x,
                '--y': y,
                '--turn': `${degrees}deg`,
                '--delay': `${1300 + delay}ms`,
              } as CSSProperties
            }
          >
            <PlayerPhoto playerId={group.memberIds[index]!} size={56} />
          </span>
        ))}
      </div>
      <p className={styles.summary} style={{ animationDelay: `${2000 + 200 * fan.length}ms` }}>
        {groupSummary(group, service(OwnPlayer).playerId, creatorName)}
      </p>
      <div className={styles.group}>
        <GroupAvatar groupId={group.id} size={100} />
        <h1>{group.name}</h1>
      </div>
      <p className={styles.ready}>Getting Ready</p>
    </div>
  );
}
