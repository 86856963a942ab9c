import { accountPages } from './accountPages';
import { cohorts } from './cohorts';
import { dailyWords } from './dailyWords';
import { accountDeletion } from './deleteAccounts';
import { expiry } from './expiry';
import type { FunctionTopic } from './Functions';
import { games } from './games';
import { canvases } from './groups/canvases';
import { findingGroups } from './groups/finding';
import { goals } from './groups/goals';
import { membership } from './groups/membership';
import { usedUpCanvases } from './groups/usedUpCanvases';
import { inspiration } from './inspiration';
import { inventory } from './inventory';
import { matches } from './matches';
import { players } from './players';
import { sitePages } from './sitePages';
import { timedEvents } from './timedEvents';

/** All functions of the backend. Each topic has a file of its own. */
export const topics: readonly FunctionTopic[] = [
  accountPages,
  accountDeletion,
  sitePages,
  players,
  cohorts,
  inventory,
  games,
  matches,
  membership,
  findingGroups,
  canvases,
  usedUpCanvases,
  goals,
  dailyWords,
  timedEvents,
  inspiration,
  expiry,
];
