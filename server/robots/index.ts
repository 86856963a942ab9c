import type { FunctionTopic } from '../functions/Functions';
import { robotCanvasPlay } from './robotCanvasPlay';
import { robotGamePlay } from './robotGamePlay';
import { robotFarewell, robotHousehold } from './robotHousehold';
import { robotInheritance } from './robotInheritance';

const play = (): FunctionTopic[] => [robotInheritance, robotGamePlay(), robotCanvasPlay()];

/** Returns everything that robots do. */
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
