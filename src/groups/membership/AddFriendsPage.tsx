import { useEffect, useState } from 'react';
import { filter, firstValueFrom, timeout } from 'rxjs';
import { isDrawing, mayClaim } from '../../data/groups/canvasRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GamesService } from '../../registry/contracts/GamesService';
import { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PlayerSearch } from '../../registry/contracts/PlayerSearch';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { claimGroupTurn, startGroupTurn } from '../../services/groups/startGroupTurn';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { HeaderIcon } from '../../ui/frame/HeaderIcon';
import { LongText } from '../../ui/frame/LongText';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { whileWaiting } from '../../ui/loading/showWaiting';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import styles from './AddFriendsPage.module.css';
import { GroupPage } from './GroupPage';
import { GroupTypePill } from './GroupTypePill';
import { InviteRow } from './InviteRow';
import list from './list.module.css';
import { NoFriends } from './NoFriends';
import { NothingFound, SearchOverlay } from './SearchOverlay';
import { useGroup } from './useGroup';

const canvasesTimeout = 10_000;

/** Returns the player's opponents, those of the latest moves first. */
const latestOpponentIds = () =>
  service(GamesService)
    .loadedGames()
    .toSorted((one, other) => other.game!.updatedAt.compare(one.game!.updatedAt))
    .map(({ opponentId }) => opponentId);

/** Lets the player invite friends to a new group. */
export default function AddFriendsPage({ args: [first] }: PageProps<'/manageGroupMembers'>) {
  const group = useGroup(first);
  const [friends] = useState(() => [...new Set([...latestOpponentIds(), ...first.invitedIds])]);
  const [isSearching, setSearching] = useState(false);
  useEffect(() => playSound('audio/celebration_text_pops.mp3'), []);
  const start = async () => {
    const isHere = appNavigator.noteTop();
    const hasTurn = await whileWaiting(() => drawFirst(group, isHere), 'Please wait...');
    if (!hasTurn && isHere()) openGroupHomeScreen(group);
  };
  return (
    <GroupPage
      title="Add Friends"
      hasTown={friends.length === 0}
      action={
        <HeaderIcon
          label="Search Players"
          icon="groups/group_guessstate_icn"
          onTap={() => setSearching(true)}
        />
      }
      over={
        <>
          <StartPlaying isHigh={friends.length === 0} onTap={start} />
          {isSearching && (
            <PlayerSearchOverlay group={group} onStart={start} onClose={() => setSearching(false)} />
          )}
        </>
      }
    >
      <section className={`${list.list} ${styles.group}`}>
        <div className={styles.photo}>
          <GroupAvatar groupId={group.id} size={116} />
          <img src={picture('party_popper')} alt="" />
        </div>
        <h2>
          <LongText>{group.name}</LongText>
        </h2>
        {group.description && <p data-written>{group.description}</p>}
        <GroupTypePill type={group.type} />
      </section>
      <h2 className={list.section}>YOUR FRIENDS</h2>
      {friends.length === 0 ? (
        <NoFriends />
      ) : (
        <section className={list.list}>
          {friends.map((id) => (
            <Friend key={id} group={group} playerId={id} />
          ))}
        </section>
      )}
    </GroupPage>
  );
}

interface StartPlayingProps {
  /** Places the button above the town. */
  readonly isHigh?: boolean;
  readonly onTap: () => unknown;
}

const StartPlaying = ({ isHigh, onTap }: StartPlayingProps) => (
  <footer className={styles.foot} data-high={isHigh || undefined}>
    <DepthButton label="START PLAYING" width={262} height={50} fontSize={22} onTap={onTap} />
  </footer>
);

/** Opens the word selection if the player has a canvas to draw on or can get one. Returns false if there is none. */
async function drawFirst(group: Group, isHere: () => boolean): Promise<boolean> {
  const play = service(GroupPlayService);
  const { playerId } = service(OwnPlayer);
  const canvases = play.slotsStream(group.id).pipe(filter((slots) => slots.length > 0));
  const slots = await firstValueFrom(canvases.pipe(timeout(canvasesTimeout))).catch(() => []);
  const own = slots.find((slot) => isDrawing(slot, playerId));
  if (own) return startGroupTurn(group, own.id, isHere, true);
  const free = slots.find(mayClaim);
  if (!free) return false;
  return (await claimGroupTurn(group, free.id, isHere, { replaces: true })) === 'claimed';
}

function Friend({ group, playerId }: { group: Group; playerId: string }) {
  return (
    <InviteRow
      group={group}
      playerId={playerId}
      isInvited={group.invitedIds.includes(playerId)}
      isMember={group.memberIds.includes(playerId)}
    />
  );
}

interface PlayerSearchOverlayProps {
  readonly group: Group;
  readonly onStart: () => unknown;
  readonly onClose: () => void;
}

function PlayerSearchOverlay({ group, onStart, onClose }: PlayerSearchOverlayProps) {
  const finder = service(PlayerSearch);
  const [text, setText] = useState('');
  const result = useStream(finder.playerSearchResults, undefined);
  useEffect(() => () => finder.clearPlayerSearchQuery(), [finder]);
  const search = (next: string) => {
    setText(next);
    if (next) finder.setPlayerSearchQuery(next);
    else finder.clearPlayerSearchQuery();
  };
  const answer = text !== '' && result?.query === text ? result : undefined;
  return (
    <SearchOverlay
      title="Search Players"
      placeholder="Search Players"
      text={text}
      onText={search}
      onClose={onClose}
    >
      {text !== '' && (!answer || answer.status === 'searching') && <LoadingSpinner />}
      {answer?.status === 'playerDoesNotExists' && <NothingFound text="No result found!" />}
      {answer?.status === 'playerExists' && (
        <section className={list.list}>
          {answer.players.map(({ user }) => (
            <Friend key={user.id} group={group} playerId={user.id} />
          ))}
        </section>
      )}
      {text !== '' && <StartPlaying onTap={onStart} />}
    </SearchOverlay>
  );
}
