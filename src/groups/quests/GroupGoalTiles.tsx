import { useEffect, useRef, useState } from 'react';
import { nowMillis } from '../../backend/clock';
import {
  contributionOf,
  type Goal,
  goalToShow,
  hasUnclaimedReward,
  questProgress,
  racePosition,
  rewardExpiry,
} from '../../data/groups/goalRules';
import { isGroupMember } from '../../data/groups/membershipRules';
import { defaultQuest, defaultWeeklyRace, type Quest, type WeeklyRace } from '../../records/groups/Quest';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { openGoal } from '../../services/groups/goalNavigation';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { boxOf } from '../../ui/pictures/mysteryBox';
import { picture, preloadInTurn } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import { isOver, useCountdown } from '../../ui/useCountdown';
import { groupInviteDialog } from '../membership/groupInviteDialog';
import type { GoalTilesProps } from '../play/home/GroupHome';
import { useQuests, useRaces } from '../play/useGoals';
import { BoxRing, GoalTile, RaceRankBadge, TimeLeft } from './GoalTile';
import tile from './GoalTile.module.css';
import styles from './GroupGoalTiles.module.css';
import { chestOf, goalPagePictures } from './goalPictures';
import { NextQuestNotice } from './NextQuestNotice';
import { useGoalChanges } from './useGoalChanges';

const [noQuest, noRace] = [defaultQuest(), defaultWeeklyRace()];

/** The group's race and quest with their progress. A tap opens them. */
export function GroupGoalTiles({ group, isFree, onBusy, waitingPoints }: GoalTilesProps) {
  const { playerId } = service(OwnPlayer);
  const [quests, races] = [useQuests(group.id), useRaces(group.id)];
  useGoalChanges(group, quests);
  useGoalChanges(group, races);
  const quest = (quests && goalToShow(quests, playerId, nowMillis())) ?? noQuest;
  const race = (races && goalToShow(races, playerId, nowMillis())) ?? noRace;
  // Render again when a reward expires.
  useCountdown(rewardExpiry(quest), isOver);
  useCountdown(rewardExpiry(race), isOver);
  const place = useRef<HTMLDivElement>(null);
  /** The previous quest. It stays visible until the player has been told about the next one. */
  const [endedId, setEndedId] = useState<string>();
  const ended = quests?.find(({ questId }) => questId === endedId);
  const last = useRef('');
  const [isTelling, setTelling] = useState(false);

  const isMember = isGroupMember(group, playerId);
  const chest = chestOf(quest.questTier);

  useEffect(() => {
    let isHere = true;
    void preloadInTurn([chest, ...goalPagePictures], { isWanted: () => isHere });
    return () => {
      isHere = false;
    };
  }, [chest]);
  useEffect(() => {
    const before = last.current;
    last.current = quest.questId;
    const isNext = before !== '' && before !== quest.questId && quest.questId !== '' && quest.isActive;
    if (!isNext || !isMember) return;
    // Several quests may have ended while another page covered home or the phone slept.
    const previous = quests?.find(({ result }) => result?.nextQuestId === quest.questId);
    setEndedId(previous?.questId ?? before);
  }, [quests, quest.questId, quest.isActive, isMember]);
  useEffect(() => {
    if (endedId && isFree) setTelling(true);
  }, [endedId, isFree]);
  useEffect(() => onBusy(isTelling), [isTelling, onBusy]);

  if (!quests || !races) return null;
  const isRaceOpen = !race.isLocked || hasUnclaimedReward(race, playerId);
  const shownRace = raceBefore(race, playerId, waitingPoints.race);
  /** Guests are asked to join the group first. */
  const open = (goal: Goal) => () => (isMember ? openGoal(group, goal) : groupInviteDialog(group));
  if (!isRaceOpen && !quest.questId) {
    return <RaceTeaser points={contributionOf(shownRace, playerId)} onTap={open(race)} />;
  }
  return (
    <div ref={place} className={styles.goals}>
      <RaceTile race={shownRace} isOpen={isRaceOpen} onTap={open(race)} />
      {ended ? (
        <EndedTile quest={ended} />
      ) : (
        <QuestTile quest={questBefore(quest, waitingPoints.quest)} onTap={open(quest)} />
      )}
      {isTelling && place.current?.parentElement && (
        <NextQuestNotice
          next={quest}
          goals={place.current.parentElement}
          onArrive={() => setEndedId(undefined)}
          onEnd={() => setTelling(false)}
        />
      )}
    </div>
  );
}

/** Returns the quest without the points that are still flying to its tile. */
const questBefore = (quest: Quest, points: number): Quest => ({
  ...quest,
  questScore: Math.max(0, quest.questScore - points),
});
const raceBefore = (race: WeeklyRace, playerId: string, points: number): WeeklyRace => ({
  ...race,
  playerContribution: {
    ...race.playerContribution,
    [playerId]: Math.max(0, contributionOf(race, playerId) - points),
  },
});

const EndedTile = ({ quest }: { readonly quest: Quest }) => (
  <GoalTile
    name="quest"
    title={questTitle}
    label={
      questProgress(quest) === 1 ? (
        <>
          <img src={picture('tick_icn')} alt="" />
          <FitText atStart>Completed</FitText>
        </>
      ) : (
        'Time is over'
      )
    }
  >
    <BoxRing progress={questProgress(quest)}>
      <img src={picture(boxOf(quest.questTier))} alt="" />
    </BoxRing>
  </GoalTile>
);

interface RaceTileProps {
  readonly race: WeeklyRace;
  readonly isOpen: boolean;
  readonly onTap: () => unknown;
}

function RaceTile({ race, isOpen, onTap }: RaceTileProps) {
  const { playerId } = service(OwnPlayer);
  const isClaimable = hasUnclaimedReward(race, playerId);
  return (
    <GoalTile
      name="race"
      title={['WEEKLY', 'RACE']}
      fact={isOpen ? raceFact(race, playerId) : undefined}
      label={isOpen && <TimeLeft end={race.endTime.toMillis()} />}
      isClaimable={isClaimable}
      onTap={onTap}
    >
      <RaceRankBadge
        points={contributionOf(race, playerId)}
        position={isOpen ? racePosition(race, playerId) : undefined}
      />
    </GoalTile>
  );
}

/** Returns undefined until a player has a point. */
function raceFact(race: WeeklyRace, playerId: string): string | undefined {
  const most = Math.max(0, ...Object.values(race.playerContribution));
  const missing = most - contributionOf(race, playerId);
  if (missing > 0) return `${missing} ${pluralize('point', missing)} to first place`;
  return most > 0 ? 'You are in first place' : undefined;
}

const questTitle = ['GROUP', 'QUEST'] as const;

interface QuestTileProps {
  readonly quest: Quest;
  readonly onTap: () => unknown;
}

function QuestTile({ quest, onTap }: QuestTileProps) {
  const { questId, questTier, endTime, questScore, goal } = quest;
  const isClaimable = hasUnclaimedReward(quest, service(OwnPlayer).playerId);
  const box = <img src={picture(boxOf(questTier))} alt="" />;
  return (
    <GoalTile
      name="quest"
      title={questTitle}
      fact={questId && `${Math.min(questScore, goal)} of ${goal} points`}
      label={questId && <TimeLeft end={endTime.toMillis()} />}
      isClaimable={isClaimable}
      onTap={onTap}
    >
      {isClaimable && <span className={styles.prize}>{box}</span>}
      {!questId && <span className={styles.closed}>{box}</span>}
      {!isClaimable && questId && <BoxRing progress={questProgress(quest)}>{box}</BoxRing>}
    </GoalTile>
  );
}

/** For groups that are too small for a race or a quest. */
const RaceTeaser = ({ points, onTap }: { readonly points: number; readonly onTap: () => unknown }) => (
  <SoundButton className={`${tile.tile} ${styles.teaser}`} onTap={onTap}>
    <span className={tile.strip} />
    <img src={picture('quest/leaderboard_card_graphic')} alt="" />
    <RaceRankBadge points={points} />
    <b>WEEKLY RACE</b>
    <small>Compete with your friends!</small>
  </SoundButton>
);
