import { useEffect, useRef, useState } from 'react';
import type { Group } from '../../../records/groups/Group';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import { InboxService } from '../../../registry/contracts/InboxService';
import { service } from '../../../registry/services';
import { useStream } from '../../../state/useBloc';
import { type GroupNews, nextNews } from './groupNews';
import { PointsNotice } from './PointsNotice';
import { showStreakBroken } from './showStreakBroken';

const none: readonly InboxMessage[] = [];

interface HomeNewsProps {
  readonly group: Group;
  /** Nothing else wants to be looked at. */
  readonly isFree: boolean;
}

/** Tells the player one after the other what happened in the group meanwhile; each once. */
export function HomeNews({ group, isFree }: HomeNewsProps) {
  const inbox = service(InboxService);
  const messages = useStream(inbox.messages, none);
  const told = useRef(new Set<string>());
  const latest = useRef(group);
  latest.current = group;
  const [shown, setShown] = useState<GroupNews>();

  useEffect(() => {
    if (!isFree || shown) return;
    const news = nextNews(
      messages.filter(({ id }) => !told.current.has(id)),
      group.id,
    );
    if (!news) return;
    for (const id of news.ids) told.current.add(id);
    setShown(news);
    void inbox.deleteInboxItems(news.ids);
    if (news.type === 'streak') {
      const { name: groupName, currentStreak } = latest.current;
      const popup = showStreakBroken({ groupName, currentStreak, lostStreak: news.lostStreak });
      void popup.closed.then(() => setShown(undefined));
    }
  }, [messages, isFree, shown, group.id, inbox]);

  return shown?.type === 'points' && <PointsNotice news={shown} onEnd={() => setShown(undefined)} />;
}
