import { useEffect } from 'react';
import { nowMillis } from '../../backend/clock';
import {
  contributionOf,
  isClaimable,
  isEnoughFor,
  questMembers,
  questProgress,
} from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import type { Quest } from '../../records/groups/Quest';
import { GroupActivity } from '../../registry/contracts/GroupActivity';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { CountdownLabel, TimerIcon } from '../../ui/CountdownLabel';
import { LongText } from '../../ui/frame/LongText';
import { Entrance } from '../../ui/motion/Entrance';
import { type Motion, motions } from '../../ui/motion/motions';
import type { PageProps } from '../../ui/navigation/Navigator';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { picture } from '../../ui/pictures/picture';
import { compactNumber, pluralize } from '../../ui/text';
import { showInvitePlayersSheet } from '../membership/InvitePlayersSheet';
import { useGroup } from '../membership/useGroup';
import { useFollowed, useQuests } from '../play/useGoals';
import { ClaimCard } from './ClaimCard';
import { ContributorList } from './ContributorList';
import { questContributors } from './contributors';
import { GoalReveal } from './GoalReveal';
import { GoalScreen } from './GoalScreen';
import { chestOf } from './goalPictures';
import styles from './QuestPage.module.css';
import { useCelebration } from './useCelebration';
import { useCollect } from './useCollect';

/** A group's quest: its box, and the ranking of the players. */
export default function QuestPage({ args: [firstGroup, first] }: PageProps<'/groupQuest'>) {
  const group = useGroup(firstGroup);
  const followed = useFollowed(useQuests(firstGroup.id), first);
  const { shown: quest, collect, isBusy, collected } = useCollect(group, followed);
  const { playerId } = service(OwnPlayer);
  const { questId, result, minimumContribution } = quest;
  const isOpen = isClaimable(quest, playerId, nowMillis());
  const isShort = !isEnoughFor(quest, contributionOf(quest, playerId));
  useCelebration({ goalId: questId, prize: isOpen ? quest.questTier : undefined });
  useEffect(() => service(GroupActivity).openQuest(firstGroup.id), [firstGroup.id]);
  return (
    <>
      <GoalScreen
        ground="quest/quest_bg"
        title="quest/group_quest_title"
        name="Group Quest"
        top={isOpen ? 264 : 366}
        stage={<Chest quest={quest} isWon={isOpen} />}
      >
        {isOpen ? (
          <>
            <Entrance motion={land} delay={200} className={styles.done}>
              <i>
                <img src={picture('groups/group_add_tick_icn')} alt="" />
              </i>
              COMPLETED
            </Entrance>
            <ClaimCard
              image={boxOf(quest.questTier)}
              button="CLAIM REWARD"
              delay={500}
              isBusy={isBusy}
              onTap={collect}
            >
              Your group earned <b>{compactNumber(quest.goal)}</b> & won the quest!
            </ClaimCard>
          </>
        ) : (
          <Entrance key={questId} motion={motions.pop} delay={0} className={styles.card}>
            {questId && !result && <Progress quest={quest} />}
            {result && <p>{isShort ? 'Collect more to earn rewards!' : 'Your group has won this quest!'}</p>}
            {!questId && <Missing group={group} />}
          </Entrance>
        )}
        {questId ? (
          <ContributorList
            key={`${questId} ${isOpen}`}
            rows={questContributors(quest, group.memberIds, playerId)}
            minimum={isShort ? minimumContribution : undefined}
          />
        ) : (
          <div className={styles.invite}>
            <ClaimCard
              image="quest/group_blue_icn"
              button="INVITE"
              delay={200}
              onTap={() => showInvitePlayersSheet(group)}
            >
              Invite more friends to play
            </ClaimCard>
          </div>
        )}
      </GoalScreen>
      {collected && <GoalReveal group={group} {...collected} />}
    </>
  );
}

const land: Motion = {
  frames: [
    { scale: '1.4', opacity: 0 },
    { scale: '0.9', opacity: 1, offset: 0.7 },
    { scale: '1', opacity: 1 },
  ],
  duration: 350,
};

const Chest = ({ quest, isWon }: { readonly quest: Quest; readonly isWon: boolean }) => (
  <>
    <div className={styles.rays} data-won={isWon || undefined} />
    <img
      className={styles.chest}
      src={picture(chestOf(quest.questTier))}
      alt=""
      data-won={isWon || undefined}
      data-locked={!quest.questId || undefined}
    />
    {!quest.questId && (
      <span className={styles.locked}>
        <img src={picture('quest/group_lock_icn_small')} alt="" />
        Locked
      </span>
    )}
  </>
);

function Progress({ quest }: { readonly quest: Quest }) {
  const { goal, questScore, endTime } = quest;
  return (
    <>
      <span className={styles.time}>
        <TimerIcon size={20} />
        <CountdownLabel end={endTime.toMillis()} />
      </span>
      <p>
        <LongText>
          Collect <b>{compactNumber(goal)}</b> as a team to open the chest
        </LongText>
      </p>
      <div className={styles.bar}>
        <i style={{ width: `${100 * questProgress(quest)}%` }} />
        <span>
          {questScore}/{goal}
        </span>
        <img src={picture('groups/group_points_icn')} alt="points" />
      </div>
    </>
  );
}

function Missing({ group }: { readonly group: Group }) {
  const missing = Math.max(0, questMembers - group.memberIds.length);
  return (
    <p>
      Add {missing} more {pluralize('friend', missing)} to unlock the Group Quest
    </p>
  );
}
