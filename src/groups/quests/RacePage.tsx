import { useEffect, useState } from 'react';
import { nowMillis } from '../../backend/clock';
import {
  contributionOf,
  isClaimable,
  isEnoughFor,
  raceMembers,
  rankPlayers,
  tierOfRank,
} from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import type { WeeklyRace } from '../../records/groups/Quest';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { CountdownLabel, TimerIcon } from '../../ui/CountdownLabel';
import { Entrance } from '../../ui/motion/Entrance';
import { motions } from '../../ui/motion/motions';
import type { PageProps } from '../../ui/navigation/Navigator';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { picture } from '../../ui/pictures/picture';
import { formatDurationShort, pluralize } from '../../ui/text';
import { showInvitePlayersSheet } from '../membership/InvitePlayersSheet';
import { useGroup } from '../membership/useGroup';
import { useFollowed, useRaces } from '../play/useGoals';
import { ClaimCard } from './ClaimCard';
import { ContributorList } from './ContributorList';
import { raceContributors } from './contributors';
import { GoalReveal } from './GoalReveal';
import { GoalScreen } from './GoalScreen';
import { Podium } from './Podium';
import styles from './RacePage.module.css';
import { useCelebration } from './useCelebration';
import { useCollect } from './useCollect';

/** The races that the player has seen since the game was opened, each with its stage. */
const seen = new Set<string>();

/** A group's weekly race: the ranking by points. */
export default function RacePage({ args: [firstGroup, first] }: PageProps<'/weeklyRace'>) {
  const group = useGroup(firstGroup);
  const followed = useFollowed(useRaces(firstGroup.id), first);
  const { shown: race, collect, isBusy, collected } = useCollect(group, followed);
  const { playerId } = service(OwnPlayer);
  const { raceId, isLocked, isActive, endTime } = race;
  const isOpen = isClaimable(race, playerId, nowMillis());
  const ranking = rankPlayers(race, playerId);
  const rank = ranking.find((player) => player.playerId === playerId)?.rank;
  const stage = `${raceId} ${isLocked} ${isActive} ${isOpen}`;
  /** Set if the player finds the race as they left it. That isn't greeted again, unless there is a reward to collect. */
  const [foundAgain] = useState(() => (!isOpen && seen.has(stage) ? stage : undefined));
  useEffect(() => void seen.add(stage), [stage]);
  const isStill = isLocked || stage === foundAgain;
  useCelebration({ goalId: isStill ? '' : raceId, prize: isOpen ? tierOfRank(rank) : undefined });
  return (
    <>
      <GoalScreen
        ground="groups/leaderboard_bg"
        title="groups/group_leaderboard_title"
        name="Weekly Race"
        top={isLocked ? 438 : isOpen ? 430 : 396}
        stage={
          <>
            <Podium key={raceId} ranking={isLocked ? [] : ranking} isStill={isStill} />
            {isLocked && <div className={styles.shade} />}
            {!isLocked && isActive && (
              <span className={styles.time}>
                <TimerIcon size={22} />
                <CountdownLabel end={endTime.toMillis()} />
              </span>
            )}
          </>
        }
      >
        {isLocked && <LockedPanel group={group} />}
        {isOpen && (
          <ClaimCard
            image={boxOf(tierOfRank(rank))}
            button="CLAIM REWARD"
            delay={700}
            isBusy={isBusy}
            onTap={collect}
          >
            Congrats! You are <strong>#{rank}</strong> in the Weekly Race
          </ClaimCard>
        )}
        {!isLocked && !isOpen && (
          <Entrance motion={motions.pop} delay={600} className={styles.tip}>
            <Tip race={race} points={contributionOf(race, playerId)} />
          </Entrance>
        )}
        <ContributorList
          key={`${raceId} ${isOpen}`}
          rows={raceContributors(race, group.memberIds, playerId)}
          isRanking={!isLocked}
          footer={
            isLocked &&
            `Your points will reset in ${formatDurationShort(Math.max(0, endTime.toMillis() - nowMillis()))}`
          }
        />
      </GoalScreen>
      {collected && <GoalReveal group={group} {...collected} />}
    </>
  );
}

function Tip({ race, points }: { readonly race: WeeklyRace; readonly points: number }) {
  const isEnough = isEnoughFor(race, points);
  if (!race.isActive) return isEnough ? 'This race is over!' : 'Contribute more to earn rewards!';
  if (isEnough) return 'Win as many points as you can to get ahead!';
  return (
    <>
      Collect atleast <b>{race.rewardPoints}</b> to get rewards!
    </>
  );
}

function LockedPanel({ group }: { readonly group: Group }) {
  const invited = group.invitedIds.length;
  return (
    <section className={styles.locked}>
      <div className={styles.panel}>
        <img src={picture('quest/group_lock_icn_big')} alt="" />
        <p>You need a minimum of {raceMembers} friends to play Weekly Race</p>
        <DepthButton
          label="INVITE"
          width="100%"
          height={47}
          fontSize={21}
          onTap={() => showInvitePlayersSheet(group)}
        />
      </div>
      <p className={styles.sent}>
        <img src={picture('groups/group_home_icn')} alt="" />
        {invited} {pluralize('invite', invited)} sent, awaiting response
      </p>
    </section>
  );
}
