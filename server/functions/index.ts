import { dailyWords } from './dailyWords';
import type { FunctionTopic } from './Functions';
import { games } from './games';
import { players } from './players';

/** All functions of the backend, one topic a file. */
export const topics: readonly FunctionTopic[] = [players, games, dailyWords];
