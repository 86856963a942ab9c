import { useState } from 'react';
import { membershipIn } from '../../data/groups/membershipRules';
import { PlayerAvatar } from '../../profile/PlayerAvatar';
import { usePlayer } from '../../profile/usePlayer';
import type { Group } from '../../records/groups/Group';
import type { GroupMember } from '../../records/groups/GroupMember';
import { levelText, playerDisplayName } from '../../records/PlayerRecord';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { Chevron } from '../../ui/decorations/Chevron';
import { LongText } from '../../ui/frame/LongText';
import { picture } from '../../ui/pictures/picture';
import list from './list.module.css';
import styles from './MembersList.module.css';
import { memberActionsFor, showMemberActions } from './memberActions';
import { orderMembersForDisplay } from './orderMembersForDisplay';

const fewRows = 10;

interface MembersListProps {
  readonly group: Group;
  readonly members: readonly GroupMember[];
}

/** The group's members and invited players. A tap shows what the player may do about them. */
export function MembersList({ group, members }: MembersListProps) {
  const [isWhole, setWhole] = useState(false);
  const ids = orderMembersForDisplay(group, members, service(OwnPlayer).playerId);
  return (
    <>
      {(isWhole ? ids : ids.slice(0, fewRows)).map((id) => (
        <MemberRow
          key={id}
          group={group}
          playerId={id}
          member={members.find(({ playerId }) => playerId === id)}
        />
      ))}
      {!isWhole && ids.length > fewRows && (
        <SoundButton className={styles.all} onTap={() => setWhole(true)}>
          View All
        </SoundButton>
      )}
    </>
  );
}

const pills = { owner: 'Owner', moderator: 'Moderator', invited: 'Invited' } as const;

interface MemberRowProps {
  readonly group: Group;
  readonly playerId: string;
  readonly member: GroupMember | undefined;
}

function MemberRow({ group, playerId, member }: MemberRowProps) {
  const ownId = service(OwnPlayer).playerId;
  const player = usePlayer(playerId);
  const name = playerId === ownId ? 'You' : playerDisplayName(player);
  const membership = membershipIn(group, playerId);
  const pill = membership in pills ? pills[membership as keyof typeof pills] : undefined;
  const facts = (
    <span className={list.meta}>
      {levelText(player)}
      <i />
      <img src={picture('groups/streak_icn')} alt="Streak" />
      {member?.contributionStreak ?? 0}
    </span>
  );
  const hasActions = memberActionsFor(group, ownId, playerId).length > 0;
  return (
    <div className={list.row}>
      <PlayerAvatar playerId={playerId} size={50} showOnline source="group" />
      <span className={list.about}>
        <b className={list.name}>
          <LongText>{name}</LongText>
        </b>
        {facts}
      </span>
      {pill && (
        <span className={styles.role} data-role={membership}>
          {pill}
        </span>
      )}
      {hasActions ? (
        <SoundButton
          className={styles.more}
          label={`What to do with ${name}`}
          onTap={() => showMemberActions(group, playerId, facts)}
        >
          <Chevron className={list.chevron} />
        </SoundButton>
      ) : (
        <span className={styles.more} />
      )}
    </div>
  );
}
