import { useEffect, useRef, useState } from 'react';
import { firstValueFrom } from 'rxjs';
import type { Group } from '../../../records/groups/Group';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { InboxService } from '../../../registry/contracts/InboxService';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { delayed } from '../../../state/waits';
import { trackLostDrawing } from '../trackCanvases';
import { type GroupNews, nextNews, untoldPoints } from './groupNews';
import { PointsNotice } from './PointsNotice';
import { showStreakBroken } from './showStreakBroken';

/** First the player sees the canvases, and newcomers are greeted. */
const greetingTime = 1000;
const none: readonly InboxMessage[] = [];

async function reportExpired(group: Group, { slotId, drawingId }: { slotId: string; drawingId: string }) {
  const place = { id: drawingId, groupId: group.id, slotId };
  const guesses = await firstValueFrom(service(GroupPlayService).watchSlotGuessData(place));
  trackLostDrawing(true, group, drawingId, guesses.giveupPlayers.length);
}

interface HomeNewsProps {
  readonly group: Group;
  /** Nothing else wants to be looked at. */
  readonly isFree: boolean;
  readonly onBusy: (isBusy: boolean) => void;
  /** So many points are still to fly into the goals. */
  readonly onWaitingPoints: (points: number) => void;
}

/** Tells the player one after the other what happened in the group meanwhile; each once. */
export function HomeNews({ group, isFree, onBusy, onWaitingPoints }: HomeNewsProps) {
  const inbox = service(InboxService);
  const messages = useStream(inbox.messages, none);
  const told = useRef(new Set<string>());
  const [shown, setShown] = useState<GroupNews>();
  const [flying, setFlying] = useState(0);
  useEffect(() => onBusy(shown !== undefined), [shown, onBusy]);
  const untold = messages.filter(({ id }) => !told.current.has(id));
  const waiting = flying + untoldPoints(untold, group.id);
  useEffect(() => onWaitingPoints(waiting), [waiting, onWaitingPoints]);

  const tell = (news: GroupNews) => {
    for (const id of news.ids) told.current.add(id);
    setShown(news);
    if (news.type === 'points') setFlying(news.points);
    void inbox.deleteInboxItems(news.ids);
    if (news.type !== 'streak') return;
    if (news.expired) void reportExpired(group, news.expired);
    const { name: groupName, currentStreak } = group;
    const popup = showStreakBroken({ groupName, currentStreak, lostStreak: news.lostStreak });
    void popup.closed.then(() => setShown(undefined));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: the group is asked when there is something to tell
  useEffect(() => {
    if (!isFree || shown) return;
    const news = nextNews(
      messages.filter(({ id }) => !told.current.has(id)),
      group.id,
    );
    return news && delayed(greetingTime, () => tell(news));
  }, [messages, isFree, shown, group.id]);

  const end = () => {
    setShown(undefined);
    setFlying(0);
  };
  return shown?.type === 'points' && <PointsNotice news={shown} onArrive={setFlying} onEnd={end} />;
}
