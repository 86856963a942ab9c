import type { FunctionTopic } from './Functions';
import { games } from './games';

/** All functions of the backend, one topic a file. */
export const topics: readonly FunctionTopic[] = [games];
