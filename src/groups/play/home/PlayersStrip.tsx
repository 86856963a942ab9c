import { useMemo, useState } from 'react';
import { useNames } from '../../../chat/useNames';
import { isGroupFull } from '../../../data/groups/groupLimits';
import { isGroupAdmin, isGroupMember } from '../../../data/groups/membershipRules';
import { PlayerAvatar } from '../../../profile/PlayerAvatar';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import type { Group } from '../../../records/groups/Group';
import { isPlayerOnline } from '../../../records/PlayerRecord';
import { FtueProgressService, FtueStep } from '../../../registry/contracts/FtueProgressService';
import { GroupMembership } from '../../../registry/contracts/GroupMembership';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { Players } from '../../../registry/contracts/Players';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { useLoaded } from '../../../state/useLoaded';
import { SoundButton } from '../../../ui/buttons/SoundButton';
import { LoadMoreTrigger } from '../../../ui/frame/LoadMoreTrigger';
import { picture } from '../../../ui/pictures/picture';
import { showInvitePlayersSheet } from '../../membership/InvitePlayersSheet';
import { askToWithdrawInvite } from '../../membership/memberActions';
import { useMembers } from '../../membership/useMembers';
import styles from './PlayersStrip.module.css';

/** A little more than fits on a phone. Others are added while the player scrolls. */
const step = 10;

interface PlayersStripProps {
  readonly group: Group;
  /** Set for guests: asks them to join. */
  readonly onGuestTap?: (() => unknown) | undefined;
}

/** The group's players: first the signed-in player, then those who are online, the others, and invited players. */
export function PlayersStrip({ group, onGuestTap }: PlayersStripProps) {
  const { playerId } = service(OwnPlayer);
  const ids = usePlayersInOrder(group);
  const [count, setCount] = useState(step);
  const shown = ids.slice(0, count);
  const nameOf = useNames(shown);
  const canInvite = isGroupMember(group, playerId) && !isGroupFull(group);
  const invite = () => {
    service(FtueProgressService).markFtueStepDone(FtueStep.groupInviteFriendsFtue);
    showInvitePlayersSheet(group);
  };
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: a short way for fingers; the same stands below the canvases
    <ul className={styles.strip} onClick={onGuestTap}>
      {canInvite && (
        <li>
          <SoundButton className={styles.tile} onTap={invite}>
            <span className={styles.plus} data-coach="invite">
              <img src={picture('groups/group_addstate_icn')} alt="" />
            </span>
            Invite
          </SoundButton>
        </li>
      )}
      {shown.map((id) => (
        <li key={id} className={styles.tile} data-friend={id !== playerId || undefined}>
          {group.memberIds.includes(id) ? (
            <>
              {onGuestTap ? (
                <PlayerPhoto playerId={id} size={46} showOnline />
              ) : (
                <span className={styles.ringed}>
                  <PlayerAvatar playerId={id} size={50} showOnline source="group" />
                </span>
              )}
              <span data-one-line className={styles.name} dir="auto">
                {nameOf(id)}
              </span>
            </>
          ) : (
            <Invitee group={group} playerId={id} name={nameOf(id)} />
          )}
        </li>
      ))}
      {count < ids.length && (
        <li key={count} className={styles.more}>
          <LoadMoreTrigger onReach={() => setCount(count + step)} />
        </li>
      )}
    </ul>
  );
}

function Invitee({ group, playerId, name }: { group: Group; playerId: string; name: string }) {
  return (
    <SoundButton
      className={styles.invitee}
      disabled={!isGroupAdmin(group, service(OwnPlayer).playerId)}
      onTap={() => askToWithdrawInvite(group, playerId)}
    >
      <PlayerPhoto playerId={playerId} size={46} />
      <span data-one-line className={styles.name} dir="auto">
        {name}
      </span>
      <small>Waiting…</small>
    </SoundButton>
  );
}

/** Returns the invited players. Old invitations stay in the group until an admin or who sent them opens its home. */
function useInvitees({ id, invitedIds }: Group): readonly string[] {
  const people = invitedIds.join(' ');
  const load = async (): Promise<readonly string[]> =>
    people ? service(GroupMembership).expiredInvitees(id) : [];
  const expired = useLoaded(load, people);
  return invitedIds.filter((invitee) => !expired?.includes(invitee));
}

/** Returns the players' ids. Sorts them again when the members or the number of online players change. */
function usePlayersInOrder(group: Group): readonly string[] {
  const { id, memberIds } = group;
  const invitees = useInvitees(group);
  const players = service(Players);
  const { playerId } = service(OwnPlayer);
  const people = memberIds.join(' ');
  const counts = useMemo(() => players.onlineMemberCountStream(people.split(' ')), [players, people]);
  const online = useStream(counts, 0);
  const members = useMembers(id);
  // biome-ignore lint/correctness/useExhaustiveDependencies: who is online is asked again when their number changes
  return useMemo(() => {
    const streaks = new Map(members.map((member) => [member.playerId, member.contributionStreak]));
    const rank = (one: string) =>
      (one === playerId ? 2e9 : 0) +
      (isPlayerOnline(players.cachedPlayer(one)) ? 1e9 : 0) +
      (streaks.get(one) ?? 0);
    return [...memberIds.toSorted((one, other) => rank(other) - rank(one)), ...invitees];
  }, [players, playerId, people, invitees.join(' '), members, online]);
}
