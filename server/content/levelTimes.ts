import { chooseReplaySpeed } from '../../src/drawing/replaySpeed';
import type { DrawingCommand } from '../../src/records/DrawingCommand';

interface LevelToTime {
  readonly word: string;
  readonly riddle?: string;
  readonly commands: readonly DrawingCommand[];
  /** Milliseconds. */
  readonly drawingTime: number;
  /** 0 for the first level, 1 for the last one. */
  readonly place: number;
}

/** Part of the drawing's line length after which most people recognise it. */
const recognised = 2 / 3;
const thinking = 1.5;
const perTile = 0.9;
/** Additional share of time in the first level. It decreases to none in the last one. */
const bonusOfFirst = 0.3;
const leadIn = 1;

/** Returns a level's time in seconds, and the seconds that must be left for three, two and one tokens. */
export function levelTimes(level: LevelToTime): { readonly timeout: number; readonly marks: number[] } {
  const { word, riddle = '', place } = level;
  // Players read about twenty letters per second, partly while watching the drawing.
  const reading = (0.7 * riddle.length) / 20;
  const quick = secondsUntilRecognised(level) + thinking + reading + perTile * word.length;
  const best = quick * (1 + bonusOfFirst * (1 - place));
  const timeout = Math.ceil((best * 2.4) / 5) * 5;
  return { timeout, marks: [1, 1.5, 2].map((times) => timeout - Math.round(best * times)) };
}

function secondsUntilRecognised({ commands, drawingTime }: LevelToTime): number {
  let left = recognised * commands.reduce((sum, command) => sum + lineOf(command), 0);
  let time = 0;
  for (const command of commands) {
    time += command.timeDelta;
    left -= lineOf(command);
    if (left <= 0) break;
  }
  return leadIn + time / 1000 / chooseReplaySpeed(drawingTime, true);
}

const lineOf = (command: DrawingCommand): number =>
  command.type === 'movePen' ? Math.hypot(command.delta.x, command.delta.y) : 0;
