import { useState } from 'react';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { usePlayer } from '../../profile/usePlayer';
import { playerDisplayName } from '../../records/PlayerRecord';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LongText } from '../../ui/frame/LongText';
import { showFailed } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';
import styles from './InviteRow.module.css';
import list from './list.module.css';

interface InviteRowProps {
  readonly playerId: string;
  readonly isInvited: boolean;
  /** What an invitation that is out looks like. */
  readonly sign?: 'tick' | 'sent';
  /** Members can't be uninvited. */
  readonly isMember?: boolean;
  readonly onInvite: (playerId: string) => Promise<boolean>;
  readonly onWithdraw: (playerId: string) => Promise<boolean>;
}

/** A player with a button that invites at once, or takes the invitation back. */
export function InviteRow(props: InviteRowProps) {
  const { playerId, isInvited, sign = 'tick', isMember = false, onInvite, onWithdraw } = props;
  const player = usePlayer(playerId);
  /** What the player has just wished; the group follows. */
  const [wish, setWish] = useState<boolean>();
  const isOut = wish ?? isInvited;
  const [isWaiting, setWaiting] = useState(false);
  const toggle = async () => {
    setWish(!isOut);
    setWaiting(true);
    const isDone = await (isOut ? onWithdraw : onInvite)(playerId).finally(() => setWaiting(false));
    if (isDone) return;
    setWish(undefined);
    showFailed();
  };
  const name = playerDisplayName(player);
  return (
    <div className={styles.row}>
      <PlayerPhoto playerId={playerId} size={54} showOnline />
      <span className={list.about}>
        <b className={list.name}>
          <LongText>{name}</LongText>
        </b>
        <span className={list.line}>Level {player.user.level ?? 0}</span>
      </span>
      {isMember ? (
        <small className={styles.in}>Playing</small>
      ) : (
        <SoundButton
          className={styles.add}
          label={isOut ? `Take back the invitation of ${name}` : `Add ${name}`}
          pressed={isOut}
          disabled={isWaiting}
          onTap={toggle}
        >
          <span>
            {isOut ? (
              <img
                src={picture(sign === 'tick' ? 'groups/group_add_tick_icn' : 'groups/group_sentstate_icn')}
                alt=""
              />
            ) : (
              'ADD'
            )}
          </span>
        </SoundButton>
      )}
    </div>
  );
}
