import { useEffect, useMemo, useRef, useState } from 'react';
import { firstValueFrom } from 'rxjs';
import { nowMillis } from '../../../backend/clock';
import { type Goal, goalToShow } from '../../../data/groups/goalRules';
import type { Group } from '../../../records/groups/Group';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import { type DrawingKey, GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { InboxService } from '../../../registry/contracts/InboxService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { delayed } from '../../../state/waits';
import { trackLostDrawing } from '../trackCanvases';
import { useQuests, useRaces } from '../useGoals';
import { type GroupNews, nextNews, pointsIn, type ShownGoals } from './groupNews';
import { PointsNotice } from './PointsNotice';
import { showStreakBroken } from './showStreakBroken';

/**
 * Milliseconds before news show, so that the player sees the canvases first and hints for new players can come
 * before.
 */
const greetingTime = 1000;
const none: readonly InboxMessage[] = [];

/** Won points that haven't been shown yet, for each goal. Its tile adds them when they arrive. */
export interface WaitingPoints {
  readonly race: number;
  readonly quest: number;
}

async function reportExpired(group: Group, drawing: DrawingKey): Promise<void> {
  const guesses = await firstValueFrom(service(GroupPlayService).watchSlotGuessData(drawing));
  trackLostDrawing(true, group, drawing.id, guesses.giveupPlayers.length);
}

const startOf = (goal: Goal | undefined) => goal?.startTime.toMillis() ?? Infinity;

function useShownGoals(groupId: string): ShownGoals {
  const { playerId } = service(OwnPlayer);
  const race = goalToShow(useRaces(groupId) ?? [], playerId, nowMillis());
  const quest = goalToShow(useQuests(groupId) ?? [], playerId, nowMillis());
  const raceId = race?.raceId ?? '';
  const [raceStart, questStart] = [startOf(race), startOf(quest)];
  return useMemo(() => ({ raceId, raceStart, questStart }), [raceId, raceStart, questStart]);
}

interface HomeNewsProps {
  readonly group: Group;
  /** True while no popup, hint or other news is showing. */
  readonly isFree: boolean;
  readonly onBusy: (isBusy: boolean) => void;
  readonly onWaitingPoints: (points: WaitingPoints) => void;
}

/** Shows one by one what has happened in the group since the player's last visit. Everything shows once. */
export function HomeNews({ group, isFree, onBusy, onWaitingPoints }: HomeNewsProps) {
  const inbox = service(InboxService);
  const messages = useStream(inbox.messages, none);
  const shownIds = useRef(new Set<string>());
  const [shown, setShown] = useState<GroupNews>();
  /** The share of the shown points that hasn't reached the tile yet, from 0 to 1. */
  const [flying, setFlying] = useState(0);
  const goals = useShownGoals(group.id);
  useEffect(() => onBusy(shown !== undefined), [shown, onBusy]);
  const pending = messages.filter(({ id }) => !shownIds.current.has(id));
  const landing = shown?.type === 'points' ? shown : { racePoints: 0, questPoints: 0 };
  const waiting = pointsIn(pending, group.id, goals);
  const race = Math.round(flying * landing.racePoints) + waiting.racePoints;
  const quest = Math.round(flying * landing.questPoints) + waiting.questPoints;
  useEffect(() => onWaitingPoints({ race, quest }), [race, quest, onWaitingPoints]);

  const tell = (news: GroupNews) => {
    for (const id of news.ids) shownIds.current.add(id);
    setShown(news);
    if (news.type === 'points') setFlying(1);
    void inbox.deleteInboxItems(news.ids);
    if (news.type !== 'streak') return;
    if (news.reason === 'groupDrawingExpired') void reportExpired(group, news.drawing);
    const { name: groupName, currentStreak } = group;
    const popup = showStreakBroken({ ...news, groupName, currentStreak });
    void popup.closed.then(() => setShown(undefined));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the group is asked when there is something to tell
  useEffect(() => {
    if (!isFree || shown) return;
    const news = nextNews(
      messages.filter(({ id }) => !shownIds.current.has(id)),
      group.id,
      goals,
    );
    return news && delayed(greetingTime, () => tell(news));
  }, [messages, isFree, shown, group.id, goals]);

  const end = () => {
    setShown(undefined);
    setFlying(0);
  };
  return shown?.type === 'points' && <PointsNotice news={shown} onArrive={setFlying} onEnd={end} />;
}
