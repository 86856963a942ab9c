import { accountPages } from './accountPages';
import { cohorts } from './cohorts';
import { dailyWords, publishDailyWords } from './dailyWords';
import { accountDeletion } from './deleteAccounts';
import type { FunctionTopic } from './Functions';
import { games } from './games';
import { canvases } from './groups/canvases';
import { findingGroups } from './groups/finding';
import { goals } from './groups/goals';
import { membership } from './groups/membership';
import { inspiration, offerInspiration } from './inspiration';
import { inventory } from './inventory';
import { listPlayers, players } from './players';
import { sitePages } from './sitePages';
import { publishEvents, timedEvents } from './timedEvents';

/** All functions of the backend. Each topic has a file of its own. */
export const topics: readonly FunctionTopic[] = [
  accountPages,
  accountDeletion,
  sitePages,
  players,
  cohorts,
  inventory,
  games,
  membership,
  findingGroups,
  canvases,
  goals,
  dailyWords,
  timedEvents,
  inspiration,
];

/** Jobs that must have run before the first player connects. */
export const firstJobs = [publishDailyWords, publishEvents, offerInspiration, listPlayers];
