import { useEffect, useEffectEvent, useState } from 'react';
import { PlaceholderAvatar } from '../../profile/PlaceholderAvatar';
import type { Group } from '../../records/groups/Group';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { useBackHandler } from '../../ui/navigation/pageHooks';
import { picture } from '../../ui/pictures/picture';
import { FriendsScene } from './FriendsScene';
import { GroupCard } from './GroupCard';
import { GroupPage } from './GroupPage';
import styles from './JoinGroupsPage.module.css';
import { joinAndOpen } from './joinGroup';
import list from './list.module.css';
import { NothingFound, SearchBox, SearchOverlay } from './SearchOverlay';
import { Slogan } from './Slogan';
import { useGroupSearch } from './useGroupSearch';

const pals = ['theo', 'aiko', 'maya', 'lou', 'sue'];

export default function JoinGroupsPage() {
  const finder = service(GroupFinder);
  const recommended = useStream(finder.recommendedGroups, undefined);
  const [isSearching, setSearching] = useState(false);
  useEffect(() => void finder.refreshRecommendedGroups().catch(reportError), [finder]);
  const isLoaded = recommended !== undefined;
  const count = recommended?.length ?? 0;
  const logShow = useEffectEvent(() => logJoinGroupScreen('show', count));
  useEffect(() => {
    if (isLoaded) logShow();
  }, [isLoaded]);

  const join = (group: Group) => {
    logJoinGroupScreen('click', count);
    return joinAndOpen(group);
  };
  useBackHandler(() => {
    logJoinGroupScreen('cancel', count);
    return false;
  });
  return (
    <GroupPage
      title="Join a Group"
      hasTown={isLoaded && count <= shortList}
      backdrop={<img className={styles.light} src={picture('groups/group_lobby_bg_img')} alt="" />}
      over={isSearching && <GroupSearchOverlay onJoin={join} onClose={() => setSearching(false)} />}
    >
      <div className={styles.slogan}>
        <Slogan />
      </div>
      <div className={styles.pals}>
        {pals.map((name) => (
          <PlaceholderAvatar key={name} playerId={name} size={54} />
        ))}
      </div>
      <SoundButton className={styles.search} onTap={() => setSearching(true)}>
        <SearchBox>Search a Group</SearchBox>
      </SoundButton>
      {!recommended && <LoadingSpinner caption="Loading..." />}
      {recommended?.length === 0 && <FriendsScene />}
      {recommended && recommended.length > 0 && (
        <section>
          <h2 className={list.section}>DISCOVER GROUPS</h2>
          {recommended.map((group) => (
            <GroupCard key={group.id} group={group} onJoin={join} />
          ))}
        </section>
      )}
    </GroupPage>
  );
}

interface GroupSearchOverlayProps {
  readonly onJoin: (group: Group) => unknown;
  readonly onClose: () => void;
}

function GroupSearchOverlay({ onJoin, onClose }: GroupSearchOverlayProps) {
  const [text, setText] = useState('');
  const { status, groups } = useGroupSearch(text);
  return (
    <SearchOverlay
      title="Join a Group"
      placeholder="Search a Group"
      text={text}
      onText={setText}
      onClose={onClose}
    >
      {status === 'searching' && <LoadingSpinner />}
      {status === 'doesNotExists' && <NothingFound />}
      {groups.map((group) => (
        <GroupCard key={group.id} group={group} onJoin={onJoin} hasFacts={false} />
      ))}
    </SearchOverlay>
  );
}

/** Number of groups that leave room for the town below them. */
const shortList = 4;

function logJoinGroupScreen(action: 'show' | 'click' | 'cancel', count: number): void {
  service(AppAnalytics).logEvent(TrackingEvent.joinGroupScreen, {
    screen: 'join_group',
    group_count: count,
    prev_screen: 'home',
    action,
  });
}
