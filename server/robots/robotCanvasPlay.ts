import type { StoredMap } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import {
  countMoves,
  drawingLifetime,
  drawnBy,
  emptied,
  mayClaim,
  turnOf,
} from '../../src/data/groups/canvasRules';
import { isGroupFull } from '../../src/data/groups/groupLimits';
import { guessStep } from '../../src/data/groups/guessRules';
import { turnChanges } from '../../src/data/groups/turnChanges';
import { pickOne, type Random } from '../../src/random';
import { groupDrawingToMap, newGroupDrawing } from '../../src/records/DrawingData';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type Group, groupShape } from '../../src/records/groups/Group';
import { groupInviteShape } from '../../src/records/groups/GroupMember';
import { type GroupSlot, groupGuessDataShape, slotGuessDataShape } from '../../src/records/groups/GroupSlot';
import { week } from '../../src/state/durations';
import type { OpenCommit } from '../documents/Commits';
import type { FunctionTopic, Reacting } from '../functions/Functions';
import { slotsInUse } from '../functions/groups/canvasDocuments';
import { RobotPlans } from './RobotPlans';
import { drawFromLibrary, nextWord } from './robotDrawing';
import type { RobotOptions } from './robotGamePlay';
import { joinGroup } from './robotHousehold';
import { isRobot, robotList } from './robotList';
import { pickDifficulty } from './robotWords';

/** Seconds after which a robot accepts an invitation. Each waits a little longer, so that they join one by one. */
const joinTimes = robotList.map((_robot, place) => 3 * (1 + place / 4));
/** Shortest and longest duration of each move, in seconds. */
const moveTimes = { claim: [8, 20], draw: [15, 40], guess: [15, 40] } as const;
/** Seconds for which a player's drawing is left to other players in the group. */
const playersFirstTime = 3 * 3600;
/**
 * Seconds for which a robot's drawing is left to players. Shortly before it expires, another robot guesses it to save
 * the group's streak.
 */
const rescueTime = drawingLifetime / 1000 - 2 * 3600;
/**
 * Milliseconds after which robots stop drawing for players who don't come any more. Otherwise they would fill ever more
 * abandoned groups with drawings.
 */
const restAfter = 2 * week;

/** Robots don't draw on canvases that players have bought or won, since these last for some drawings only. */
const isForRobots = ({ type }: GroupSlot) => type === 'defaultSlot';

export const paintingCanvases = 'robots paint canvases';

interface Plan {
  readonly at: number;
  readonly make: () => void;
}

/**
 * Robots accept all invitations to groups, so that a new player's group isn't empty, and play on the canvases there.
 * They guess drawings that no player guesses, draw when it is their turn, and otherwise leave free canvases to players.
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

class RobotCanvases {
  constructor(
    private readonly options: RobotOptions,
    /** When to check each group again. */
    private readonly plans: RobotPlans,
  ) {}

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

  /** Makes all moves whose time has come and plans the next one. */
  play(groupId: string, documents: OpenCommit): void {
    const stored = documents.get(documentPath('groups', groupId));
    const group = stored && groupShape.read(stored);
    if (!group) return;
    const robots = group.memberIds.filter(isRobot);
    const slots = robots.length > 0 ? slotsInUse(documents, groupId) : [];
    let { drawings } = countMoves(slots, group.stats);
    const draw = (slot: GroupSlot) => this.draw(slot, drawings++, documents);
    const plans = [
      ...robotList.map(({ id }, place) => this.planJoining(id, place, group, documents)),
      ...slots.map((slot) =>
        slot.state === 'draw'
          ? this.planDrawing(slot, draw, documents)
          : this.planGuess(slot, group, robots, documents),
      ),
      this.planNewDrawing(slots, robots, documents),
    ].filter((plan) => plan !== undefined);
    const now = documents.now.toMillis();
    for (const { at, make } of plans) if (at <= now) make();
    const later = plans.map(({ at }) => at).filter((at) => at > now);
    if (later.length > 0) this.plans.plan(groupId, Math.min(...later), documents);
  }

  /** A robot that finds the group full joins when its members change. */
  private planJoining(id: string, place: number, group: Group, documents: OpenCommit): Plan | undefined {
    if (!group.invitedIds.includes(id) || isGroupFull(group)) return undefined;
    const invite = documents.get(documentPath('groups/invites', group.id, id));
    const invitedAt = invite ? groupInviteShape.read(invite).invitedAt.toMillis() : 0;
    return {
      at: invitedAt + this.seconds(joinTimes[place]!),
      make: () => joinGroup(documents, group.id, id),
    };
  }

  private planDrawing(
    slot: GroupSlot,
    draw: (slot: GroupSlot) => void,
    documents: OpenCommit,
  ): Plan | undefined {
    if (!isRobot(slot.turn)) return undefined;
    if (isForRobots(slot) && !isAbandoned(slot.groupId, documents))
      return { at: this.timeOf('draw', slot), make: () => draw(slot) };
    // It has become the robot's with a right guess, or nobody comes to the group any more.
    const path = documentPath('groups/slots', slot.groupId, slot.id);
    return { at: turnOf(slot), make: () => documents.update(path, turnChanges(emptied(slot))) };
  }

  private planGuess(
    slot: GroupSlot,
    group: Group,
    robots: readonly string[],
    documents: OpenCommit,
  ): Plan | undefined {
    const guesser = pickOne(
      this.random,
      robots.filter((id) => id !== slot.turn),
    );
    if (slot.state !== 'guess' || !guesser) return undefined;
    const isForPeople = group.memberIds.some((id) => id !== slot.turn && !isRobot(id));
    const wait = isRobot(slot.turn) ? rescueTime : isForPeople ? playersFirstTime : 0;
    return {
      at: this.timeOf('guess', slot) + this.seconds(wait),
      make: () => this.guess(slot, group, guesser, documents),
    };
  }

  /**
   * Lets a robot draw if the group has no drawing by one and more than one free canvas. A single drawing is enough
   * for players to start with.
   */
  private planNewDrawing(
    slots: readonly GroupSlot[],
    robots: readonly string[],
    documents: OpenCommit,
  ): Plan | undefined {
    const free = slots.filter(mayClaim);
    const slot = free.find(isForRobots);
    if (!slot || free.length < 2 || slots.some(({ turn }) => isRobot(turn))) return undefined;
    const last = slots.toSorted((one, other) => turnOf(other) - turnOf(one))[0]!;
    return {
      at: this.timeOf('claim', last),
      make: () => {
        if (isAbandoned(slot.groupId, documents)) return;
        documents.update(
          documentPath('groups/slots', slot.groupId, slot.id),
          turnChanges(drawnBy(pickOne(this.random, robots) ?? '')),
        );
      },
    };
  }

  /** @param count Number of drawings that the group has had. */
  private draw(
    { id: slotId, groupId, turn: playerId, ...slot }: GroupSlot,
    count: number,
    documents: OpenCommit,
  ): void {
    const next = nextWord(pickDifficulty(this.random), groupId, count);
    const drawing = drawFromLibrary(next, documents.now, (word) =>
      newGroupDrawing(groupId, slotId, turnOf(slot), playerId, word),
    );
    documents.set(documentPath('drawings_v3', drawing.id), groupDrawingToMap(drawing));
  }

  private guess(slot: GroupSlot, group: Group, playerId: string, documents: OpenCommit): void {
    const { id: slotId, groupId, turnDrawingKey: drawingId } = slot;
    const guessesPath = documentPath('groups/slots/guess_data', groupId, slotId, drawingId);
    const guesses = slotGuessDataShape.read(documents.get(guessesPath));
    const scene = { playerId, drawingId, group, slot, guesses, own: undefined };
    const step = guessStep(scene, { isSolved: true });
    if (step.own) {
      const own = documentPath('drawings_v3/group_guess', drawingId, playerId);
      documents.set(own, groupGuessDataShape.write(step.own));
    }
    if (step.guesses) documents.set(guessesPath, slotGuessDataShape.write(step.guesses));
    if (step.turn) documents.update(documentPath('groups/slots', groupId, slotId), turnChanges(step.turn));
  }

  private get random(): Random {
    return this.options.random ?? Math.random;
  }

  private seconds(count: number): number {
    return count * 1000 * (this.options.pace ?? 1);
  }

  /** Derives the delay from the start of the turn, so that every call returns the same time. */
  private timeOf(move: keyof typeof moveTimes, slot: { readonly turnTs: Timestamp }): number {
    const [least, most] = moveTimes[move];
    const share = (turnOf(slot) % 1000) / 1000;
    return turnOf(slot) + this.seconds(least + share * (most - least));
  }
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
