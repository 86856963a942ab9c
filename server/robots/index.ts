import type { DrawingLibrary } from '../../src/data/drawings/DrawingLibrary';
import { readDrawingLibrary } from '../content/drawingLibrary';
import type { FunctionTopic } from '../functions/Functions';
import { robotCanvasPlay } from './robotCanvasPlay';
import { robotGamePlay } from './robotGamePlay';
import { robotHousehold } from './robotHousehold';

/** Returns everything that robots do. */
export const allRobotTopics = (drawings: DrawingLibrary): FunctionTopic[] => [
  robotHousehold,
  robotGamePlay({ drawings }),
  robotCanvasPlay({ drawings }),
];

/** Returns the robots of a local server; none if `HOUSE_PLAYERS` is `off`. */
export function robotTopicsFromSettings(): FunctionTopic[] {
  return process.env.HOUSE_PLAYERS === 'off' ? [] : allRobotTopics(readDrawingLibrary());
}
