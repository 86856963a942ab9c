import { type RefObject, useEffect, useRef, useState } from 'react';
import { GroupUnreadBadge } from '../../chat/GroupChatButton';
import { foundingLevel, joiningLevel } from '../../data/groups/groupLimits';
import { FriendsScene } from '../../groups/membership/FriendsScene';
import { GroupCard } from '../../groups/membership/GroupCard';
import { GroupFacts } from '../../groups/membership/GroupFacts';
import { answerGroupInvite } from '../../groups/membership/groupInviteDialog';
import { joinAndOpen } from '../../groups/membership/joinGroup';
import list from '../../groups/membership/list.module.css';
import { Slogan } from '../../groups/membership/Slogan';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { PlayerName } from '../../profile/PlayerName';
import { useOwnPlayer } from '../../profile/usePlayer';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { type GroupInvitation, GroupsService } from '../../registry/contracts/GroupsService';
import { type GroupTurn, GroupTurns } from '../../registry/contracts/GroupTurns';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { useStream } from '../../state/useBloc';
import { ButtonFace } from '../../ui/buttons/ButtonFace';
import { IconLabelButton } from '../../ui/buttons/IconLabelButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { Chevron } from '../../ui/decorations/Chevron';
import { HeaderIcon } from '../../ui/frame/HeaderIcon';
import { LongText } from '../../ui/frame/LongText';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { picture } from '../../ui/pictures/picture';
import { ArchivedGroups } from './ArchivedGroups';
import styles from './GroupsTab.module.css';
import { listOwnGroups, type OwnGroups } from './listOwnGroups';

/** Home's GROUPS tab: the player's groups, invitations, and groups to join. */
export function GroupsTab() {
  const { level = 0 } = useOwnPlayer().user;
  const backdrop = { backgroundImage: `url("${picture('Group_Bg')}")` };
  return (
    <div className={styles.page} style={backdrop} data-home-scroller>
      {level < joiningLevel ? <Locked /> : <Open mayFound={level >= foundingLevel} />}
    </div>
  );
}

function Locked() {
  return (
    <>
      <header className={styles.header}>
        <h1>GROUPS</h1>
      </header>
      <div className={styles.locked}>
        <img className={styles.friends} src={picture('groups/3.0x/group_unlock_img_1')} alt="" />
        <p>
          <img src={picture('quest/group_lock_icn_small')} alt="" />
          <span>
            Unlocks at <b>Level {joiningLevel}</b>
          </span>
        </p>
      </div>
    </>
  );
}

function Open({ mayFound }: { mayFound: boolean }) {
  const groups = service(GroupsService);
  const finder = service(GroupFinder);
  const header = useRef<HTMLElement>(null);
  const own = useOwnGroups(header);
  const invitations = useStream(groups.invitations, []);
  const recommended = useStream(finder.recommendedGroups, []);
  const [isAsked, setAsked] = useState(false);
  useEffect(() => {
    finder
      .refreshRecommendedGroups()
      .catch(reportError)
      .finally(() => setAsked(true));
  }, [finder]);

  const invitedTo = invitations.map(({ group }) => group.id);
  const open = recommended.filter(({ id }) => !invitedTo.includes(id));
  const isWithoutOwn = own?.shown.length === 0 && own.archived.length === 0;
  const hasAny = invitations.length > 0 || open.length > 0 || !isWithoutOwn;
  return (
    <>
      <header ref={header} className={styles.header}>
        <h1>GROUPS</h1>
        <HeaderIcon
          label="Search a Group"
          icon="groups/group_guessstate_icn"
          onTap={() => void appNavigator.push('/joinGroups', [])}
        />
      </header>
      <Slogan />
      {mayFound && (
        <div className={styles.create}>
          <IconLabelButton
            label="CREATE GROUP"
            icon="create_but_plus"
            color="primary"
            onTap={() => void appNavigator.push('/createGroup', [])}
          />
          {hasAny && (
            <>
              <img className={styles.pal} src={picture('groups/face_cool')} alt="" />
              <img className={styles.otherPal} src={picture('groups/face_starry')} alt="" />
            </>
          )}
        </div>
      )}
      {invitations.length > 0 && (
        <section className={styles.invitations} aria-label="Invitations">
          {invitations.map((invitation) => (
            <Invitation key={invitation.group.id} {...invitation} />
          ))}
        </section>
      )}
      {!own && <LoadingSpinner />}
      {own && own.shown.length > 0 && (
        <section>
          <h2 className={list.section}>YOUR GROUPS</h2>
          <div className={styles.own}>
            {own.shown.map((one) => (
              <OwnGroup key={one.group.id} {...one} />
            ))}
          </div>
        </section>
      )}
      {own && own.archived.length > 0 && <ArchivedGroups groups={own.archived} />}
      {open.length > 0 && (
        <section>
          <h2 className={list.section}>DISCOVER GROUPS</h2>
          {open.map((group) => (
            <GroupCard key={group.id} group={group} onJoin={joinAndOpen} />
          ))}
        </section>
      )}
      {!hasAny && isAsked && <FriendsScene />}
      <div className={styles.rest}>
        <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
        {hasAny && <img className={styles.canvases} src={picture('groups/canvases')} alt="" />}
      </div>
    </>
  );
}

/** `part` is any part of the page. */
function useOwnGroups(part: RefObject<HTMLElement | null>): OwnGroups | undefined {
  const turns = useStream(service(GroupTurns).all, undefined);
  const latest = useRef<OwnGroups>(undefined);
  // While another page or tab is open, nobody sees groups change their places.
  const seen = part.current?.closest('[inert]') ? undefined : latest.current;
  if (turns) latest.current = listOwnGroups(seen, turns, service(OwnPlayer).playerId);
  return latest.current;
}

function Invitation({ group, invite }: GroupInvitation) {
  return (
    <SoundButton className={styles.invitation} onTap={() => answerGroupInvite(group)}>
      <GroupAvatar groupId={group.id} size={50} />
      <span className={list.about}>
        <b className={list.name}>
          <LongText>{group.name}</LongText>
        </b>
        <span className={`${list.line} ${styles.invites}`}>
          <span data-one-line>
            <PlayerName playerId={invite.invitedBy} />
          </span>
          invited you to join
        </span>
      </span>
      <Chevron className={list.chevron} />
      <img className={styles.wave} src={picture('groups/group_ftue_welcome')} alt="" />
    </SoundButton>
  );
}

function OwnGroup({ group, turn }: GroupTurn) {
  return (
    <SoundButton className={styles.card} onTap={() => openGroupHomeScreen(group)}>
      {turn && (
        <span className={styles.turn}>
          <img
            className={styles.sign}
            src={picture(`groups/group_${turn}state_icn`)}
            alt={`Your turn to ${turn}`}
          />
        </span>
      )}
      <span className={styles.face}>
        <GroupAvatar groupId={group.id} size={54} />
        <GroupUnreadBadge group={group} />
      </span>
      <b className={list.name}>
        <LongText>{group.name}</LongText>
      </b>
      <GroupFacts streak={group.currentStreak}>{group.memberIds.length} Playing</GroupFacts>
      <ButtonFace label="PLAY" className={styles.play} />
    </SoundButton>
  );
}
