import { useEffect, useMemo, useRef, useState } from 'react';
import { firstValueFrom } from 'rxjs';
import { nowMillis } from '../../../backend/clock';
import { goalToShow } from '../../../data/groups/goalRules';
import type { Group } from '../../../records/groups/Group';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import type { WeeklyRace } from '../../../records/groups/Quest';
import { GroupGoals } from '../../../registry/contracts/GroupGoals';
import { type DrawingKey, GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { InboxService } from '../../../registry/contracts/InboxService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { delayed } from '../../../state/waits';
import { trackLostDrawing } from '../trackCanvases';
import { type GroupNews, nextNews, pointsIn } from './groupNews';
import { PointsNotice } from './PointsNotice';
import { showStreakBroken } from './showStreakBroken';

/** First the player sees the canvases, and newcomers are greeted. */
const greetingTime = 1000;
const none: readonly InboxMessage[] = [];
const noRaces: readonly WeeklyRace[] = [];

/** Points that have yet to fly into the goals. */
export interface WaitingPoints {
  readonly all: number;
  /** Those of them that count in the race that home shows. */
  readonly race: number;
}

async function reportExpired(group: Group, drawing: DrawingKey): Promise<void> {
  const guesses = await firstValueFrom(service(GroupPlayService).watchSlotGuessData(drawing));
  trackLostDrawing(true, group, drawing.id, guesses.giveupPlayers.length);
}

/** The race on home's tile; "" without one. */
function useShownRaceId(groupId: string): string {
  const races = useMemo(() => service(GroupGoals).racesStream(groupId), [groupId]);
  const shown = goalToShow(useStream(races, noRaces), service(OwnPlayer).playerId, nowMillis());
  return shown?.raceId ?? '';
}

interface HomeNewsProps {
  readonly group: Group;
  /** Nothing else wants to be looked at. */
  readonly isFree: boolean;
  readonly onBusy: (isBusy: boolean) => void;
  readonly onWaitingPoints: (points: WaitingPoints) => void;
}

/** Tells the player one after the other what happened in the group meanwhile; each once. */
export function HomeNews({ group, isFree, onBusy, onWaitingPoints }: HomeNewsProps) {
  const inbox = service(InboxService);
  const messages = useStream(inbox.messages, none);
  const told = useRef(new Set<string>());
  const [shown, setShown] = useState<GroupNews>();
  /** How many of the points that are being told have yet to land: 0 to 1. */
  const [flying, setFlying] = useState(0);
  const raceId = useShownRaceId(group.id);
  useEffect(() => onBusy(shown !== undefined), [shown, onBusy]);
  const untold = messages.filter(({ id }) => !told.current.has(id));
  const landing = shown?.type === 'points' ? shown : { points: 0, racePoints: 0 };
  const all = Math.round(flying * landing.points) + pointsIn(untold, group.id);
  const race = Math.round(flying * landing.racePoints) + pointsIn(untold, group.id, raceId);
  useEffect(() => onWaitingPoints({ all, race }), [all, race, onWaitingPoints]);

  const tell = (news: GroupNews) => {
    for (const id of news.ids) told.current.add(id);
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
      messages.filter(({ id }) => !told.current.has(id)),
      group.id,
      raceId,
    );
    return news && delayed(greetingTime, () => tell(news));
  }, [messages, isFree, shown, group.id, raceId]);

  const end = () => {
    setShown(undefined);
    setFlying(0);
  };
  return shown?.type === 'points' && <PointsNotice news={shown} onArrive={setFlying} onEnd={end} />;
}
