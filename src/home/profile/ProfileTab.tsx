import { useId, useState } from 'react';
import { ownDrawingsPage } from '../../data/drawings/ownDrawingsPage';
import { ProfileBloc } from '../../profile/ProfileBloc';
import { useOwnPlayer } from '../../profile/usePlayer';
import { Backend } from '../../registry/contracts/Backend';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useBloc } from '../../state/useBloc';
import { HeaderIcon } from '../../ui/frame/HeaderIcon';
import { PageHeader } from '../../ui/frame/PageHeader';
import { SegmentTabs } from '../../ui/frame/SegmentTabs';
import { tabPanel } from '../../ui/frame/TabList';
import { appNavigator } from '../../ui/navigation/Navigator';
import { useHolder } from '../../ui/navigation/pageHooks';
import { showToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';
import { DrawingsList } from './DrawingsList';
import { FriendsList } from './FriendsList';
import { GroupsList } from './GroupsList';
import { ProfileHeader } from './ProfileHeader';
import styles from './ProfileTab.module.css';

type ListName = 'friends' | 'groups' | 'drawings';

/** The player's own profile with friends, groups and drawings. */
export function ProfileTab() {
  const bloc = useHolder(openProfile);
  const { level = 0 } = useOwnPlayer().user;
  const hasGroups = useBloc(bloc, ({ groups }) => groups.length > 0) && level > 1;
  const [chosen, choose] = useState<ListName>('friends');
  const tabsId = useId();
  const selected = chosen === 'groups' && !hasGroups ? 'friends' : chosen;
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${picture('profile_bg')}")` }}>
      <PageHeader title="PROFILE" hasBack={false}>
        <HeaderIcon
          label="Settings"
          icon="settings_icn"
          onTap={() => void appNavigator.push('/settings', [])}
        />
      </PageHeader>
      <ProfileHeader bloc={bloc} />
      <SegmentTabs
        id={tabsId}
        tabs={[
          { key: 'friends', title: 'Friends' },
          ...(hasGroups ? [{ key: 'groups', title: 'Groups' } as const] : []),
          { key: 'drawings', title: 'Drawings' },
        ]}
        selected={selected}
        onSelect={choose}
      />
      <div className={styles.lists}>
        <div className={styles.paper} style={{ backgroundImage: `url("${picture('light_page_bg')}")` }} />
        <section className={styles.card} {...tabPanel(tabsId, selected)}>
          {selected === 'friends' && <FriendsList />}
          {selected === 'groups' && <GroupsList bloc={bloc} />}
          {selected === 'drawings' && <DrawingsList bloc={bloc} />}
        </section>
      </div>
    </div>
  );
}

function openProfile(): ProfileBloc {
  const player = service(OwnPlayer);
  const { documents } = service(Backend);
  return new ProfileBloc({
    player,
    groups: service(GroupsService).playerGroups,
    loadDrawings: (after) => ownDrawingsPage(documents, player.playerId, after),
    onFailure: showToast,
  });
}
