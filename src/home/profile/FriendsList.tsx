import { useMemo, useState } from 'react';
import { map } from 'rxjs';
import { onFriendTileTap } from '../../games/onFriendTileTap';
import { PlayerAvatar } from '../../profile/PlayerAvatar';
import { usePlayer } from '../../profile/usePlayer';
import { isEmptyPlayer, playerDisplayName, shownBadge, shownTitle } from '../../records/PlayerRecord';
import { GamesService } from '../../registry/contracts/GamesService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LoadMoreTrigger } from '../../ui/frame/LoadMoreTrigger';
import { LongText } from '../../ui/frame/LongText';
import { badgeName, smallPicture } from '../../ui/pictures/picture';
import { GamesEmptyState } from '../GamesEmptyState';
import styles from './lists.module.css';

/** Number of rows that are added at a time. Few, since each row subscribes to its player. */
const step = 15;

/** All players with whom the player has a game, the most recent ones first. */
export function FriendsList() {
  const games = service(GamesService);
  const friends = useStream(
    useMemo(() => games.gameList.pipe(map(() => games.recentOpponentIds())), [games]),
    games.recentOpponentIds(),
  );
  const [rows, setRows] = useState(step);
  if (friends.length === 0) return <GamesEmptyState text="You don't have any games yet!" />;
  return (
    <>
      {friends.slice(0, rows).map((id) => (
        <FriendAvatarTile key={id} playerId={id} />
      ))}
      {rows < friends.length && <LoadMoreTrigger key={rows} onReach={() => setRows(rows + step)} />}
    </>
  );
}

function FriendAvatarTile({ playerId }: { readonly playerId: string }) {
  const friend = usePlayer(playerId);
  const title = shownTitle(friend);
  const open = () => onFriendTileTap(playerId);
  return (
    <div className={styles.friend}>
      <PlayerAvatar playerId={playerId} size={52} showOnline source="friends" onTap={open} />
      <SoundButton onTap={open}>
        {!isEmptyPlayer(friend) && (
          <>
            <span className={styles.who}>
              <LongText>{playerDisplayName(friend)}</LongText>
              <small>
                <LongText>
                  {title} | Level {friend.user.level ?? 0}
                </LongText>
              </small>
            </span>
            <span className={styles.title}>
              <img src={smallPicture(badgeName(shownBadge(friend)))} alt="" />
              <small>
                <LongText>{title}</LongText>
              </small>
            </span>
          </>
        )}
      </SoundButton>
    </div>
  );
}
