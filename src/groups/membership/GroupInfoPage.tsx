import { useEffect, useId, useState } from 'react';
import { countMoves } from '../../data/groups/canvasRules';
import { isGroupFull } from '../../data/groups/groupLimits';
import { isGroupAdmin, isGroupMember, membershipIn } from '../../data/groups/membershipRules';
import { prepareSharing } from '../../device/shareText';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { UiScreen } from '../../records/tracking';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { trackViewGroupScreen } from '../../services/groups/trackViewGroupScreen';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { Chevron } from '../../ui/decorations/Chevron';
import { HeaderIcon } from '../../ui/frame/HeaderIcon';
import { LongText } from '../../ui/frame/LongText';
import { TabList, tabPanel } from '../../ui/frame/TabList';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { picture } from '../../ui/pictures/picture';
import { groupDigits, pluralize } from '../../ui/text';
import { createdOn } from './createdOn';
import { GroupDrawings } from './GroupDrawings';
import styles from './GroupInfoPage.module.css';
import { GroupPage } from './GroupPage';
import { GroupTypePill } from './GroupTypePill';
import { askToDeleteGroup, askToExitGroup, askToReportGroup } from './groupActions';
import list from './list.module.css';
import { MembersList } from './MembersList';
import { shareGroupInvite } from './shareGroupInvite';
import { useCanvases } from './useCanvases';
import { useGroup } from './useGroup';
import { useKickedPlayers } from './useKickedPlayers';
import { useMembers } from './useMembers';

const tabs = [
  { key: 'friends', title: 'Friends' },
  { key: 'drawings', title: 'Drawings' },
] as const;

export default function GroupInfoPage({ args: [first] }: PageProps<'/groupInfo'>) {
  const { playerId } = service(OwnPlayer);
  const group = useGroup(first);
  const members = useMembers(group.id);
  const { drawings, guessSuccess } = countMoves(useCanvases(group.id), group.stats);
  useEffect(prepareSharing, []);
  useEffect(() => () => trackViewGroupScreen(first, UiScreen.groupProfile, UiScreen.groupHome), [first]);
  const [tab, setTab] = useState<(typeof tabs)[number]['key']>('friends');
  const tabsId = useId();
  const isMember = isGroupMember(group, playerId);
  const isAdmin = isGroupAdmin(group, playerId);
  const own = members.find((member) => member.playerId === playerId);
  const share = isMember && !isGroupFull(group) && (
    <HeaderIcon label="Share Group" icon="groups/group_share_icn" onTap={() => shareGroupInvite(group)} />
  );
  return (
    <GroupPage title="Group Info" subtitle={createdOn(new Date(group.createdAt.toMillis()))} action={share}>
      <section className={styles.about}>
        <div className={styles.photo}>
          <GroupAvatar groupId={group.id} size={80} />
        </div>
        <div className={styles.top}>
          <GroupTypePill type={group.type} />
          {isAdmin && (
            <HeaderIcon
              label="Edit Group"
              icon="edit_icn"
              onTap={() => void appNavigator.push('/groupDetails', [group])}
            />
          )}
        </div>
        <h2>
          <LongText>{group.name}</LongText>
        </h2>
        {group.description && <p data-written>{group.description}</p>}
        <span className={styles.total}>
          <img src={picture('groups/streak_icn')} alt="" />
          Total Streak <b>{groupDigits(group.currentStreak)}</b>
        </span>
        <dl className={styles.numbers}>
          <Figure label="Drawings" value={drawings} />
          <Figure label="Guesses" value={guessSuccess} />
          <Figure label="My Streak" value={own?.contributionStreak ?? 0} hasFlame />
        </dl>
      </section>

      <section className={`${list.list} ${styles.people}`}>
        <TabList id={tabsId} tabs={tabs} selected={tab} onSelect={setTab} className={styles.tabs} />
        <div {...tabPanel(tabsId, tab)}>
          {tab === 'friends' ? (
            <MembersList group={group} members={members} />
          ) : (
            <GroupDrawings group={group} />
          )}
        </div>
      </section>

      {isMember && (
        <Actions group={group} isOwner={membershipIn(group, playerId) === 'owner'} isAdmin={isAdmin} />
      )}
    </GroupPage>
  );
}

function Figure({ label, value, hasFlame }: { label: string; value: number; hasFlame?: boolean }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>
        {hasFlame && <img src={picture('groups/streak_icn')} alt="" />}
        {groupDigits(value)}
      </dd>
    </div>
  );
}

function Actions({ group, isOwner, isAdmin }: { group: Group; isOwner: boolean; isAdmin: boolean }) {
  const kicked = useKickedPlayers(group.id).length;
  return (
    <section className={`${list.list} ${styles.actions}`}>
      {isAdmin && kicked > 0 && (
        <Action
          label="Removed Players"
          detail={`(${kicked} ${pluralize('Player', kicked)})`}
          onTap={() => void appNavigator.push('/removedPlayers', [group])}
        />
      )}
      <Action label="Report Group" onTap={() => askToReportGroup(group)} />
      <Action label="Exit Group" onTap={() => askToExitGroup(group)} />
      {isOwner && <Action label="Delete Group" isFinal onTap={() => askToDeleteGroup(group)} />}
    </section>
  );
}

interface ActionProps {
  readonly label: string;
  readonly detail?: string;
  readonly isFinal?: boolean;
  readonly onTap: () => unknown;
}

function Action({ label, detail, isFinal, onTap }: ActionProps) {
  return (
    <SoundButton className={list.row} onTap={onTap}>
      <span data-final={isFinal || undefined}>{label}</span>
      {detail && <small>{detail}</small>}
      <Chevron className={list.chevron} />
    </SoundButton>
  );
}
