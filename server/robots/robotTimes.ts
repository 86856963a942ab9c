import { drawingLifetime } from '../../src/data/groups/canvasRules';
import type { CanvasState } from '../../src/records/CanvasData';
import { hour, week } from '../../src/state/durations';

/** When robots do what. Durations are the shortest and the longest one, in seconds. */
export type Duration = readonly [least: number, most: number];

/** Until a robot answers a player who looks for an opponent. */
export const matchAnswer: Duration = [1, 3];

/** Moves in games, by what the game waits for. */
export const gameMoves: Readonly<Partial<Record<CanvasState, Duration>>> = {
  draw: [12, 35],
  guess: [9, 25],
  playback: [4, 10],
};

/** Moves in groups. `claim` takes a free canvas. */
export const groupMoves = {
  join: [3, 7],
  claim: [8, 20],
  draw: [15, 40],
  guess: [15, 40],
} as const satisfies Readonly<Record<string, Duration>>;

/** Milliseconds for which robots leave something to people before they do it themselves. */
export const peopleFirst = {
  /** Matches of players who have games with all robots. Otherwise these would hardly ever meet people. */
  match: hour,
  /** Drawings of players in a group with other people. */
  drawing: 3 * hour,
  /** Drawings of robots. They expire soon after, which would end the group's streak. */
  robotsDrawing: drawingLifetime - 2 * hour,
} as const;

/** Milliseconds after the last visit of a person until robots stop drawing for a group. */
export const restAfter = 2 * week;
