import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { LongText } from '../../ui/frame/LongText';
import styles from './GroupCard.module.css';
import { GroupFacts } from './GroupFacts';
import list from './list.module.css';
import { useFriendNameIn } from './useFriendNameIn';

interface GroupCardProps {
  readonly group: Group;
  readonly onJoin: (group: Group) => unknown;
  /** False in search results, which show neither streak nor level. */
  readonly hasFacts?: boolean;
}

/** A group that the player can join. */
export function GroupCard({ group, onJoin, hasFacts = true }: GroupCardProps) {
  const friendName = useFriendNameIn(group);
  return (
    <article className={styles.card} aria-label={group.name}>
      <GroupAvatar groupId={group.id} size={60} />
      <span className={list.about}>
        <b className={list.name}>
          <LongText>{group.name}</LongText>
        </b>
        <span className={list.line}>
          <LongText>{`${memberSummary(group.memberIds.length, friendName)} playing`}</LongText>
        </span>
        {hasFacts && <GroupFacts streak={group.currentStreak}>Min Level {group.minLevelToJoin}</GroupFacts>}
      </span>
      <DepthButton
        className={list.small}
        label="JOIN"
        width={76}
        height={30}
        fontSize={16}
        onTap={() => onJoin(group)}
      />
    </article>
  );
}

/** Returns "Maya is", "Maya & 6" or "6 people". */
function memberSummary(memberCount: number, friendName: string | undefined): string {
  if (friendName) return memberCount === 1 ? `${friendName} is` : `${friendName} & ${memberCount}`;
  return memberCount === 1 ? '1 person' : `${memberCount} people`;
}
