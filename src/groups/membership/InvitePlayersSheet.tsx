import { useEffect, useState } from 'react';
import { prepareSharing } from '../../device/shareText';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { IconLabelButton } from '../../ui/buttons/IconLabelButton';
import { LongText } from '../../ui/frame/LongText';
import { showSheet } from '../../ui/overlays/showSheet';
import { TallSheet } from '../../ui/overlays/TallSheet';
import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import styles from './InvitePlayersSheet.module.css';
import { InviteRow } from './InviteRow';
import { invitableFriendIds, knownPlayerIds } from './invitations';
import list from './list.module.css';
import { shareGroupInvite } from './shareGroupInvite';

/** Opens a sheet with friends to invite, and a link for everyone else. */
export function showInvitePlayersSheet(group: Group): void {
  showSheet(<InvitePlayersSheet group={group} />, { barrier: 'var(--veil)' });
}

function InvitePlayersSheet({ group }: { group: Group }) {
  const [friends] = useState(() => invitableFriendIds(group));
  useEffect(prepareSharing, []);
  const others = group.memberIds.length - 1;
  const areAllInvited = knownPlayerIds().length > 0;
  return (
    <TallSheet title="INVITE PLAYERS">
      <section className={`${list.list} ${styles.group}`}>
        <div>
          <GroupAvatar groupId={group.id} size={56} />
          <span className={list.about}>
            <b className={list.name}>
              <LongText>{group.name}</LongText>
            </b>
            <span data-one-line className={list.line}>
              You{others > 0 && ` & ${others} ${pluralize('other', others)}`} are playing
            </span>
          </span>
        </div>
        <IconLabelButton
          label="SHARE GROUP"
          icon="groups/group_share_icn"
          color="invite"
          onTap={() => shareGroupInvite(group)}
        />
      </section>
      <h2>YOUR FRIENDS</h2>
      {friends.length > 0 ? (
        <section className={list.list}>
          {friends.map((id) => (
            <InviteRow key={id} group={group} playerId={id} isInvited={false} />
          ))}
        </section>
      ) : (
        <section className={`${list.list} ${styles.nobody}`}>
          <img
            src={picture(areAllInvited ? 'groups/group_private_icn' : 'groups/group_nofriends_icn')}
            alt=""
          />
          {areAllInvited ? 'You already invited all your friends!' : "You don't have any friends yet!"}
          <br />
          {areAllInvited
            ? 'To add more friends, send them a drawing.'
            : 'To add friends, send them a drawing.'}
        </section>
      )}
    </TallSheet>
  );
}
