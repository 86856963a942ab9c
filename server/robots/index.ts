import type { FunctionTopic } from '../functions/Functions';
import { robotCanvasPlay } from './robotCanvasPlay';
import { robotGamePlay } from './robotGamePlay';
import { robotInheritance } from './robotGroups';
import { robotFarewell, robotHousehold } from './robotHousehold';

const play = (): FunctionTopic[] => [robotInheritance, robotGamePlay(), robotCanvasPlay()];

/**
 * Returns everything that robots do: they come and open groups, hand inherited groups to people, and play in games and
 * on canvases. `robotTimes.ts` says when.
 */
export const allRobotTopics = (): FunctionTopic[] => [robotHousehold, ...play()];

/**
 * Returns what happens while the robots are switched off: they leave. Groups that they inherit still go to people, and
 * their moves are still planned, so that all games and groups go on if they come back.
 */
export const withoutRobots = (): FunctionTopic[] => [
  robotFarewell,
  ...play().map(({ reactions = [] }) => ({
    reactions: reactions.filter(({ on }) => on !== 'matchmaking'),
  })),
];

/** Returns the topics of a local server. `HOUSE_PLAYERS` switches the robots off. */
export const robotTopicsFromSettings = (): FunctionTopic[] =>
  process.env.HOUSE_PLAYERS === 'off' ? withoutRobots() : allRobotTopics();
