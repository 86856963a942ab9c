import type { StoredMap } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { countMoves, drawnBy, emptied, mayClaim, turnOf } from '../../src/data/groups/canvasRules';
import { isGroupFull } from '../../src/data/groups/groupLimits';
import { guessStep } from '../../src/data/groups/guessRules';
import { turnChanges } from '../../src/data/groups/turnChanges';
import { pickOne, type Random } from '../../src/random';
import { groupDrawingToMap, newGroupDrawing } from '../../src/records/DrawingData';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type Group, groupShape } from '../../src/records/groups/Group';
import { groupInviteShape } from '../../src/records/groups/GroupMember';
import { type GroupSlot, groupGuessDataShape, slotGuessDataShape } from '../../src/records/groups/GroupSlot';
import { second } from '../../src/state/durations';
import type { OpenCommit } from '../documents/Commits';
import type { FunctionTopic, Reacting } from '../functions/Functions';
import { changeSlot, slotsInUse } from '../functions/groups/canvasDocuments';
import { RobotPlans } from './RobotPlans';
import { drawFromLibrary, nextWord } from './robotDrawing';
import type { RobotOptions } from './robotGamePlay';
import { joinGroup } from './robotGroups';
import { isRobot, robotList } from './robotList';
import { groupMoves, peopleFirst, restAfter } from './robotTimes';
import { pickDifficulty } from './robotWords';

export const paintingCanvases = 'robots paint canvases';

/**
 * What robots do in groups:
 * - They accept every invitation, so that a new player's group isn't empty.
 * - They guess drawings that nobody else guesses, and draw next, as everybody does.
 * - If none of them draws there, one takes a free canvas and leaves another one free.
 *
 * They never draw on canvases that players have bought or won, since these last for some drawings only, nor in groups
 * where nobody comes any more.
 */
export function robotCanvasPlay(options: RobotOptions = {}): FunctionTopic {
  const plans = new RobotPlans('canvases');
  const robots = new RobotCanvases(options, plans);
  return {
    reactions: [
      { on: 'groups/slots', run: ({ path, documents }) => robots.look(path[1]!, documents) },
      { on: 'groups', run: ({ path, documents }) => robots.look(path[1]!, documents) },
      { on: 'groups/members', run: (change) => robots.greet(change) },
    ],
    jobs: [plans.job(paintingCanvases, (groupId, documents) => robots.play(groupId, documents))],
  };
}

interface Move {
  /** When to make it, in milliseconds. */
  readonly at: number;
  readonly make: () => void;
}

class RobotCanvases {
  private readonly random: Random;
  private readonly pace: number;

  constructor(
    { random = Math.random, pace = 1 }: RobotOptions,
    /** When to look at each group again. */
    private readonly plans: RobotPlans,
  ) {
    this.random = random;
    this.pace = pace;
  }

  look(groupId: string, documents: OpenCommit): void {
    const group = documents.get(documentPath('groups', groupId));
    const players = [group?.memberIds, group?.invitedIds].flat();
    if (players.some((id) => typeof id === 'string' && isRobot(id))) this.plans.plan(groupId, 0, documents);
  }

  /** Draws again when a player comes back. */
  greet({ path, before, after, documents }: Reacting<'groups/members'>): void {
    const now = documents.now.toMillis();
    if (before && after && !wasHereLately(before, now) && wasHereLately(after, now))
      this.look(path[1]!, documents);
  }

  /** Makes the next move if its time has come. Each one changes the group or a canvas, so the robots look again. */
  play(groupId: string, documents: OpenCommit): void {
    const stored = documents.get(documentPath('groups', groupId));
    const moves = stored ? this.movesIn(groupShape.read(stored), documents) : [];
    const [next] = moves.sort((one, other) => one.at - other.at);
    if (!next) return;
    if (next.at <= documents.now.toMillis()) next.make();
    else this.plans.plan(groupId, next.at, documents);
  }

  private movesIn(group: Group, documents: OpenCommit): Move[] {
    const robots = group.memberIds.filter(isRobot);
    const slots = robots.length > 0 ? slotsInUse(documents, group.id) : [];
    const { drawings } = countMoves(slots, group.stats);
    return [
      ...this.joining(group, documents),
      ...slots
        .filter(({ state, turn }) => state === 'draw' && isRobot(turn))
        .map((slot) => ({
          at: this.timeOf('draw', turnOf(slot)),
          make: () => this.draw(slot, drawings, documents),
        })),
      ...slots
        .filter(({ state, turn }) => state === 'guess' && robots.some((id) => id !== turn))
        .map((slot) => ({
          at: this.timeOf('guess', turnOf(slot)) + this.pace * patienceWith(slot, group),
          make: () => this.guess(slot, group, documents),
        })),
      ...this.claiming(slots, robots, documents),
    ];
  }

  /** A robot that finds the group full joins when its members change. */
  private joining(group: Group, documents: OpenCommit): Move[] {
    if (isGroupFull(group)) return [];
    return robotList.flatMap(({ id }, place) => {
      if (!group.invitedIds.includes(id)) return [];
      const invite = documents.get(documentPath('groups/invites', group.id, id));
      const invitedAt = invite ? groupInviteShape.read(invite).invitedAt.toMillis() : 0;
      // Each takes a little longer, so that they join one by one.
      const at = invitedAt + this.durationOf('join', place / robotList.length);
      return { at, make: () => joinGroup(documents, group.id, id) };
    });
  }

  private claiming(slots: readonly GroupSlot[], robots: readonly string[], documents: OpenCommit): Move[] {
    const [slot, another] = slots.filter((candidate) => isForRobots(candidate) && mayClaim(candidate));
    if (!slot || !another || slots.some(({ turn }) => isRobot(turn))) return [];
    if (isAbandoned(slot.groupId, documents)) return [];
    const at = this.timeOf('claim', Math.max(...slots.map(turnOf)));
    const robot = pickOne(this.random, robots) ?? '';
    return [{ at, make: () => changeSlot(documents, slot, turnChanges(drawnBy(robot))) }];
  }

  /** `count` is the number of drawings that the group has had. */
  private draw(slot: GroupSlot, count: number, documents: OpenCommit): void {
    const { groupId } = slot;
    const next = nextWord(pickDifficulty(this.random), groupId, count);
    const drawing = drawFromLibrary(next, documents.now, (word) =>
      newGroupDrawing(groupId, slot.id, turnOf(slot), slot.turn, word),
    );
    documents.set(documentPath('drawings_v3', drawing.id), groupDrawingToMap(drawing));
  }

  private guess(slot: GroupSlot, group: Group, documents: OpenCommit): void {
    const { id: slotId, groupId, turnDrawingKey: drawingId } = slot;
    const others = group.memberIds.filter((id) => isRobot(id) && id !== slot.turn);
    const playerId = pickOne(this.random, others) ?? '';
    const guessesPath = documentPath('groups/slots/guess_data', groupId, slotId, drawingId);
    const guesses = slotGuessDataShape.read(documents.get(guessesPath));
    const scene = { playerId, drawingId, group, slot, guesses, own: undefined };
    const step = guessStep(scene, { isSolved: true });
    if (step.own) {
      const own = documentPath('drawings_v3/group_guess', drawingId, playerId);
      documents.set(own, groupGuessDataShape.write(step.own));
    }
    if (step.guesses) documents.set(guessesPath, slotGuessDataShape.write(step.guesses));
    const drawsNext = isForRobots(slot) && !isAbandoned(groupId, documents);
    if (step.turn) changeSlot(documents, slot, turnChanges(drawsNext ? step.turn : emptied(slot)));
  }

  /** Derives the time from the start of the turn, so that every call returns the same. */
  private timeOf(move: keyof typeof groupMoves, turn: number): number {
    return turn + this.durationOf(move, (turn % 1000) / 1000);
  }

  private durationOf(move: keyof typeof groupMoves, share: number): number {
    const [least, most] = groupMoves[move];
    return this.pace * second * (least + share * (most - least));
  }
}

const isForRobots = ({ type }: GroupSlot) => type === 'defaultSlot';

/** Returns for how many milliseconds robots leave a drawing to people. */
function patienceWith({ turn }: GroupSlot, { memberIds }: Group): number {
  if (isRobot(turn)) return peopleFirst.robotsDrawing;
  return memberIds.some((id) => id !== turn && !isRobot(id)) ? peopleFirst.drawing : 0;
}

const wasHereLately = ({ joinedAt, lastSeen }: StoredMap, now: number): boolean =>
  [joinedAt, lastSeen].some((time) => time instanceof Timestamp && now - time.toMillis() < restAfter);

/** True if the group has players, but none has been there lately. */
function isAbandoned(groupId: string, documents: OpenCommit): boolean {
  const now = documents.now.toMillis();
  const members = documents.query({ collection: collectionPath('groups/members', groupId) });
  const people = members.filter(({ id }) => !isRobot(id));
  return people.length > 0 && !people.some(({ data }) => wasHereLately(data, now));
}
