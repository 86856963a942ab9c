import { type ReactNode, useEffect, useState } from 'react';
import { GroupChatButton } from '../../../chat/GroupChatButton';
import { isGroupMember, membershipIn } from '../../../data/groups/membershipRules';
import { GroupHeader } from '../../../profile/GroupHeader';
import type { Group } from '../../../records/groups/Group';
import { UiScreen } from '../../../records/tracking';
import { GroupActivity } from '../../../registry/contracts/GroupActivity';
import { GroupMembership } from '../../../registry/contracts/GroupMembership';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { openGroupChat } from '../../../services/groups/groupNavigation';
import { trackViewGroupScreen } from '../../../services/groups/trackViewGroupScreen';
import { HomeTab, returnHome } from '../../../services/home/homeNavigation';
import { useBloc } from '../../../state/useBloc';
import { GroupBackground } from '../../../ui/frame/ScreenBackground';
import { WaitingOverlay } from '../../../ui/loading/WaitingOverlay';
import { useOnChange } from '../../../ui/motion/useOnChange';
import { useBackHandler, useHolder, useOnTop } from '../../../ui/navigation/pageHooks';
import { picture } from '../../../ui/pictures/picture';
import { groupInviteDialog } from '../../membership/groupInviteDialog';
import { showKickedOutNotice, useGroup } from '../../membership/useGroup';
import { useKickedPlayers } from '../../membership/useKickedPlayers';
import { trackOpenGroup } from '../trackCanvases';
import { CanvasActionBar } from './CanvasActionBar';
import { CanvasCarousel } from './CanvasCarousel';
import { GroupCoach } from './coach/GroupCoach';
import styles from './GroupHome.module.css';
import { GroupHomeBloc, type Speaker } from './GroupHomeBloc';
import { HomeNews, type WaitingPoints } from './HomeNews';
import { LobbyIntro } from './LobbyIntro';
import { PlayersStrip } from './PlayersStrip';
import { isSeenLately, noteSeen } from './seenLately';
import { showBuyCanvasPopup } from './showBuyCanvasPopup';

export interface GoalTilesProps {
  /** The group's current state. */
  readonly group: Group;
  /** True while no popup, hint or other news is showing, so that this part may show its own. */
  readonly isFree: boolean;
  readonly onBusy: (isBusy: boolean) => void;
  readonly waitingPoints: WaitingPoints;
}

interface GroupHomeProps {
  readonly group: Group;
  /** Renders quest and race between the header and the players. */
  readonly goals: (place: GoalTilesProps) => ReactNode;
}

/** The group's home with its canvases and players. Guests can see it, too. */
export function GroupHome({ group: first, goals }: GroupHomeProps) {
  const bloc = useHolder(() => new GroupHomeBloc(first));
  const group = useGroup(first);
  const isMember = isGroupMember(group, service(OwnPlayer).playerId);
  // Only for players who were removed earlier. If it happens while the page is open, `useGroup` tells them.
  const isLocked =
    !isGroupMember(first, service(OwnPlayer).playerId) &&
    membershipIn(group, service(OwnPlayer).playerId) === 'removed';
  const isPreparing = useBloc(bloc, (state) => state.isPreparing);
  const [hasIntro, setIntro] = useState(() => !isSeenLately(first.id));
  const isOnTop = useOnTop();
  const isFree = isOnTop && !hasIntro && !isPreparing;
  const [waitingPoints, setWaitingPoints] = useState<WaitingPoints>({ race: 0, quest: 0 });
  const speaker = useBloc(bloc, (state) => state.speaker);
  const isFreeFor = (who: Speaker) => isFree && (speaker === undefined || speaker === who);
  const [speak] = useState(() => {
    const turnOf = (who: Speaker) => (isBusy: boolean) => bloc.add({ type: 'SpeakingEvent', who, isBusy });
    return { coach: turnOf('coach'), news: turnOf('news'), goals: turnOf('goals') };
  });
  const [visit, setVisit] = useState(0);

  useEffect(() => {
    trackViewGroupScreen(first, UiScreen.home, UiScreen.groupHome);
    if (isGroupMember(first, service(OwnPlayer).playerId)) trackOpenGroup(first);
  }, [first]);
  useEffect(() => {
    const leaveHome = service(GroupActivity).openHome(first.id);
    return () => {
      leaveHome();
      noteSeen(first.id);
    };
  }, [first.id]);
  useEffect(() => {
    if (!isMember) return;
    service(GroupMembership).touchMemberLastSeen(first.id);
    void service(GroupMembership).clearOldGroupInvites(first.id);
  }, [isMember, first.id]);
  useOnChange(isOnTop, () => {
    if (!isOnTop) return;
    bloc.add({ type: 'ReturnedEvent' });
    setVisit((visits) => visits + 1);
  });
  const leave = () => returnHome(HomeTab.groups);
  useBackHandler(() => {
    leave();
    return true;
  });

  /** Guests are asked to join before any action. */
  const asMember = (action: () => unknown) => () => (isMember ? action() : groupInviteDialog(group));
  return (
    <GroupBackground className={styles.home}>
      <h1 data-only-heard>{group.name}</h1>
      <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
      <GroupHeader group={group} onBack={leave}>
        <GroupChatButton group={group} onTap={asMember(() => openGroupChat(group))} />
      </GroupHeader>
      <div className={styles.goals} data-goals>
        {goals({ group, isFree: isMember && isFreeFor('goals'), onBusy: speak.goals, waitingPoints })}
      </div>
      <PlayersStrip group={group} onGuestTap={isMember ? undefined : () => groupInviteDialog(group)} />
      <CanvasCarousel
        bloc={bloc}
        onPlay={(slot) => asMember(() => bloc.add({ type: 'PlaySlotEvent', slot }))()}
        onBuy={asMember(() => showBuyCanvasPopup(group))}
      />
      <CanvasActionBar bloc={bloc} isMember={isMember} onBuy={() => showBuyCanvasPopup(group)} />
      {isPreparing && <WaitingOverlay message="Preparing your canvas.." />}
      <HomeNews
        group={group}
        isFree={isMember && isFreeFor('news')}
        onBusy={speak.news}
        onWaitingPoints={setWaitingPoints}
      />
      <GroupCoach bloc={bloc} group={group} isFree={isFreeFor('coach')} visit={visit} onBusy={speak.coach} />
      {/* The home of a new group opens below the page where friends are invited. */}
      {hasIntro && isOnTop && <LobbyIntro group={group} onEnd={() => setIntro(false)} />}
      {isLocked && !hasIntro && <RemovedNotice group={group} />}
    </GroupBackground>
  );
}

/** Tells players who were removed earlier, when they come back by a link. */
function RemovedNotice({ group }: { readonly group: Group }) {
  const isKicked = useKickedPlayers(group.id).includes(service(OwnPlayer).playerId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: told once
  useEffect(() => {
    if (isKicked) showKickedOutNotice(group);
  }, [isKicked]);
  return null;
}
