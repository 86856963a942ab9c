import type { StoredMap } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import {
  canSkipLevel,
  completeLevel,
  isUpcoming,
  rewardsOf,
  skipLevel,
} from '../../../src/data/events/eventRules';
import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import { eventProgressShape, eventShape, noEventProgress } from '../../../src/records/events/EventRecord';
import { purseOf } from '../../../src/records/RewardContents';
import type { WriteRequest } from '../AccessRules';
import { belowOwn, published, type TopicRules } from './common';
import { coinsSpent } from './inventory';
import { readable } from './readable';

/**
 * Levels must be played in order, each once. A phone that doesn't know about the last level yet plays it again; that
 * is refused, together with its reward. So is a level that fits, but was played after others than the stored ones:
 * its coins show that another box was opened.
 */
function isNextLevel(request: WriteRequest<StoredOf<'private_user/events'>>): boolean {
  const { id, before, after, now, getAfter } = request;
  const stored = getAfter(documentPath('events', id));
  const event = stored && readable(() => eventShape.read(stored));
  if (!event || !after || isUpcoming(event, now)) return false;
  const progress = before ? readable(() => eventProgressShape.read(before)) : noEventProgress;
  const level = progress && event.data.levels[progress.level];
  if (!level) return false;
  const possible = [0, ...level.marks].map((_, tokens) => completeLevel(event, progress, tokens));
  if (canSkipLevel(event, progress)) possible.push({ progress: skipLevel(progress), milestones: [] });
  const coinsWon = -coinsSpent(request);
  return possible.some(
    (outcome) =>
      sameValue(eventProgressShape.write(outcome.progress) as StoredMap, after) &&
      (purseOf(rewardsOf(outcome)).coins ?? 0) === coinsWon,
  );
}

export const eventRules = {
  events: published,
  'events/drawings': published,
  'private_user/events': {
    read: belowOwn.read,
    write: (request) => belowOwn.write(request) && isNextLevel(request),
  },
} satisfies TopicRules;
