import { useEffect, useState } from 'react';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import { usePlayer } from '../../profile/usePlayer';
import type { Group } from '../../records/groups/Group';
import { levelText, playerDisplayName } from '../../records/PlayerRecord';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LongText } from '../../ui/frame/LongText';
import { picture, preloadPictures } from '../../ui/pictures/picture';
import styles from './InviteRow.module.css';
import { invitePlayer, withdrawInvite } from './invitations';
import list from './list.module.css';

interface InviteRowProps {
  readonly group: Group;
  readonly playerId: string;
  readonly isInvited: boolean;
  /** The icon for a player who has been invited. */
  readonly sign?: 'tick' | 'sent';
  /** True if the player has joined. Then there is no button. */
  readonly isMember?: boolean;
}

/** A player with a button that sends an invitation, or withdraws it. */
export function InviteRow(props: InviteRowProps) {
  const { group, playerId, isInvited, sign = 'tick', isMember = false } = props;
  const player = usePlayer(playerId);
  /** The player's latest choice, until the group has been updated. */
  const [pendingChoice, setPendingChoice] = useState<boolean>();
  const isOut = pendingChoice ?? isInvited;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the group has followed
  useEffect(() => setPendingChoice(undefined), [isInvited]);
  const [isWaiting, setWaiting] = useState(false);
  const toggle = async () => {
    setPendingChoice(!isOut);
    setWaiting(true);
    const change = isOut ? withdrawInvite : invitePlayer;
    const isDone = await change(group, playerId).finally(() => setWaiting(false));
    if (!isDone) setPendingChoice(isOut);
  };
  const name = playerDisplayName(player);
  const sentIcon = sign === 'tick' ? 'groups/group_add_tick_icn' : 'groups/group_sentstate_icn';
  // On a slow connection the button would be blank after the tap.
  useEffect(() => void preloadPictures([sentIcon]), [sentIcon]);
  return (
    <div className={styles.row}>
      <PlayerPhoto playerId={playerId} size={54} showOnline />
      <span className={list.about}>
        <b className={list.name}>
          <LongText>{name}</LongText>
        </b>
        <span className={list.line}>{levelText(player)}</span>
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
          <span>{isOut ? <img src={picture(sentIcon)} alt="" /> : 'ADD'}</span>
        </SoundButton>
      )}
    </div>
  );
}
