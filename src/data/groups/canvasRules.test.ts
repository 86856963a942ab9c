import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import {
  emptySlotGuessData,
  type GroupGuessData,
  type GroupSlot,
  type SlotGuessData,
} from '../../records/groups/GroupSlot';
import {
  type CanvasTurn,
  drawnBy,
  emptied,
  isDrawing,
  isUp,
  mayClaim,
  newCanvas,
  showing,
  turnOf,
} from './canvasRules';
import { guessStep } from './guessRules';

/**
 * The test visits every state that three members can bring a canvas into, with up to two of their moves on the way.
 * Each move was valid when it was sent, but may arrive late, in another order, or after its player was removed.
 */
type Move =
  | { readonly type: 'claim'; readonly by: string }
  | { readonly type: 'release'; readonly by: string; readonly turn: number }
  | { readonly type: 'hang'; readonly by: string; readonly turn: number }
  | { readonly type: 'solve'; readonly by: string; readonly drawing: string }
  | { readonly type: 'giveUp'; readonly by: string; readonly drawing: string; readonly before: number }
  /** A timeout: the artist has stopped drawing, or the drawing wasn't solved in time. */
  | { readonly type: 'due'; readonly by: ''; readonly turn: number }
  | { readonly type: 'remove'; readonly by: string };

interface Drawing {
  readonly artist: string;
  readonly end: 'none' | 'won' | 'lost';
  readonly guesses: SlotGuessData;
  readonly own: Readonly<Record<string, GroupGuessData>>;
}

interface World {
  readonly time: number;
  readonly members: readonly string[];
  readonly slot: GroupSlot;
  readonly drawings: Readonly<Record<string, Drawing>>;
  readonly underWay: readonly Move[];
}

/** Much faster than `expect`, and there are many checks. */
function must(isSo: boolean, what: string, world: World, move?: Move): void {
  if (!isSo) throw new Error(`Not ${what}: ${JSON.stringify({ move, world })}`);
}

const begin = (world: World, turn: CanvasTurn): World => {
  const time = world.time + 1;
  return { ...world, time, slot: { ...world.slot, ...turn, turnTs: Timestamp.fromMillis(time) } };
};

function answer(world: World, move: Move & { type: 'solve' | 'giveUp' }): World {
  const { slot, members, drawings } = world;
  const drawing = drawings[move.drawing]!;
  const step = guessStep(
    {
      playerId: move.by,
      drawingId: move.drawing,
      group: { memberIds: members, currentStreak: 0 },
      slot,
      guesses: drawing.guesses,
      own: drawing.own[move.by],
    },
    move.type === 'solve' ? { isSolved: true } : { isSolved: false, giveUpsBefore: move.before },
  );
  const isPaid = step.own !== undefined && step.result.points > 0;
  // Points are only paid while the drawing is up and unsolved.
  if (isPaid) must(drawing.end === 'none' && isUp(slot, move.drawing), 'paid once', world, move);
  const isNamed = move.type === 'solve' || move.before === (drawing.own[move.by]?.giveupCount ?? 0);
  if (isPaid) must(isNamed, 'charged once a try', world, move);
  const end = step.result.attemptsUsedUp ? 'lost' : isPaid && move.type === 'solve' ? 'won' : drawing.end;
  const after = {
    ...drawing,
    end,
    guesses: step.guesses ?? drawing.guesses,
    own: step.own ? { ...drawing.own, [move.by]: step.own } : drawing.own,
  };
  const next = { ...world, drawings: { ...drawings, [move.drawing]: after } };
  return step.turn ? begin(next, step.turn) : next;
}

function arrive(world: World, move: Move): World {
  const { slot, members, drawings } = world;
  if (move.type === 'due') {
    if (slot.state === 'empty' || turnOf(slot) !== move.turn) return world;
    const up = drawings[slot.turnDrawingKey];
    const lost = up && { [slot.turnDrawingKey]: { ...up, end: 'lost' as const } };
    return begin({ ...world, drawings: { ...drawings, ...lost } }, emptied(slot));
  }
  if (!members.includes(move.by)) return world;
  switch (move.type) {
    case 'claim':
      return mayClaim(slot) ? begin(world, drawnBy(move.by)) : world;
    case 'release':
      return isDrawing(slot, move.by, move.turn) ? begin(world, emptied(slot)) : world;
    case 'hang': {
      if (!isDrawing(slot, move.by, move.turn)) return world;
      const id = `drawing${move.turn}`;
      const drawing: Drawing = {
        artist: move.by,
        end: 'none',
        guesses: { ...emptySlotGuessData, wordPoints: 10 },
        own: {},
      };
      const next = { ...world, drawings: { ...drawings, [id]: drawing } };
      return begin({ ...next, slot: { ...slot, drawCount: slot.drawCount + 1 } }, showing(id, move.by));
    }
    case 'remove': {
      const next = { ...world, members: members.filter((id) => id !== move.by) };
      return isDrawing(slot, move.by) ? begin(next, emptied(slot)) : next;
    }
    default:
      return answer(world, move);
  }
}

/** Returns the moves that the screens offer in this state. */
function offers({ slot, members, drawings }: World): Move[] {
  const turn = turnOf(slot);
  const drawing = slot.turnDrawingKey;
  return members.flatMap((by): Move[] => {
    if (mayClaim(slot)) return [{ type: 'claim', by }];
    if (isDrawing(slot, by)) {
      return [
        { type: 'release', by, turn },
        { type: 'hang', by, turn },
      ];
    }
    if (slot.state !== 'guess' || slot.turn === by) return [];
    const before = drawings[drawing]!.own[by]?.giveupCount ?? 0;
    return [
      { type: 'solve', by, drawing },
      ...(before < 2 ? [{ type: 'giveUp', by, drawing, before } as const] : []),
    ];
  });
}

/** Treats states as equal if they differ only in names and counters. */
function keyOf({ slot, members, drawings, underWay }: World): string {
  const present = turnOf(slot);
  const up = drawings[slot.turnDrawingKey];
  const tries = up && members.map((by) => up.own[by]?.giveupCount ?? 0);
  const moves = underWay.map((move) => {
    const turn = 'turn' in move && move.turn === present;
    if (!('drawing' in move)) return [move.type, move.by, turn];
    const { end, guesses } = drawings[move.drawing]!;
    const isUpStill = isUp(slot, move.drawing);
    const own = isUpStill ? 'before' in move && move.before : guesses.guessedPlayers.includes(move.by);
    return [move.type, move.by, isUpStill, end, own, guesses.firstGuess === move.by];
  });
  return JSON.stringify([slot.state, slot.turn, slot.expired, members, tries, moves.map(String).sort()]);
}

/** A turn may only end by its player's own move, by a timeout, or when the player is removed. */
function checkTurn(before: World, after: World, move: Move): void {
  const { slot } = before;
  if (slot.state !== 'draw' || turnOf(slot) === turnOf(after.slot)) return;
  must(move.type === 'due' || move.by === slot.turn, 'ended by its player', before, move);
  must(!('turn' in move) || move.turn === turnOf(slot), 'ended by its own move', before, move);
}

/** Every offered move must have an effect, and at least one member must have a move. */
function checkOffers(world: World): void {
  const moves = offers(world);
  for (const move of moves) must(arrive(world, move) !== world, 'kept what was offered', world, move);
  const isAlone = world.members.length === 1 && world.slot.turn === world.members[0];
  const isOver = isAlone || world.slot.expired || world.members.length === 0;
  must(moves.length > 0 || isOver, 'left somebody a move', world);
}

test.each([
  ['a canvas of the group', {}],
  ['a bought canvas at its last drawing', { type: 'limitedDrawing', maxDrawings: 1 }],
] as const)('%s is never stuck, and nothing on it counts twice', (_name, details) => {
  const slot = newCanvas('group', { ...details, turnTs: Timestamp.fromMillis(1) });
  const start: World = { time: 1, members: ['ada', 'bob', 'eve'], slot, drawings: {}, underWay: [] };
  const seen = new Set([keyOf(start)]);
  const open = [start];
  const visit = (world: World) => {
    const key = keyOf(world);
    if (seen.has(key)) return;
    seen.add(key);
    open.push(world);
  };
  for (let world = open.pop(); world; world = open.pop()) {
    checkOffers(world);
    const { underWay, slot } = world;
    if (underWay.length < 2) {
      for (const move of offers(world)) visit({ ...world, underWay: [...underWay, move] });
    }
    const now: Move[] = [
      { type: 'due', by: '', turn: turnOf(slot) },
      ...world.members.map((by) => ({ type: 'remove', by }) as const),
    ];
    for (const move of [...underWay, ...now]) {
      const after = arrive(world, move);
      checkTurn(world, after, move);
      visit({ ...after, underWay: underWay.filter((other) => other !== move) });
      // The response was lost, so the phone sends the move again.
      if (underWay.includes(move)) visit(after);
    }
  }
  expect(seen.size).toBeGreaterThan(1000);
});
