import { Disposer } from '../../state/Disposer';
import { beginMotion, delayed, delayMilliseconds } from '../../state/waits';
import { prefersReducedMotion } from '../../ui/motion/prefersReducedMotion';
import { playSound } from '../../ui/playSound';
import {
  type BoardStep,
  isBoardFilledWrong,
  isBoardSolved,
  type LetterTile,
  type TileBoard,
  tileAt,
} from './TileBoard';

/** A bomb's letters are `doomed` until it explodes; then their places are `torn` for a moment. */
type PlaceLook = 'normal' | 'wrong' | 'correct' | 'doomed' | 'torn';

/** A position or distance on the screen, in screen pixels. */
export interface Offset {
  readonly x: number;
  readonly y: number;
}

/** Distance from a tile's new place to its previous one. */
export interface FormerPlace extends Offset {
  readonly inPool: boolean;
}

/** Content and look of a place. `arrival` is different for each tile that arrives. */
export interface PlaceView {
  readonly tile: LetterTile | undefined;
  readonly arrival: number;
  /** Where the tile flies or slides in from. Undefined if it appears without a movement. */
  readonly from?: FormerPlace;
  readonly look: PlaceLook;
  /** Counts how often the look has become `wrong`. The place shakes each time. */
  readonly shakes: number;
}

const flightTime = 750;
/** Milliseconds from the tap until a bomb explodes. Its letters stay visible until then. */
export const fuseTime = 450;
/** Milliseconds from the tap until the letters start to lean away from the bomb. */
const leanTime = 280;
const tearStep = 20;
/** Milliseconds for which scraps and smoke are visible. */
const scrapTime = 900;
const placeSoundInFlight = 200;
const placeSoundAtOnce = 50;
const praiseStep = 200;

/**
 * Shows a board on screen. State holders read `board` and pass each `BoardStep` to `apply`; every place renders by
 * itself. The board never waits for animations, so the player can move while tiles are still flying.
 */
export class BoardStage {
  private current: TileBoard;
  private readonly places = new Map<number, PlaceView>();
  private readonly listeners = new Map<number, Set<() => void>>();
  private readonly boardListeners = new Set<() => void>();
  private readonly elements = new Map<number, Element>();
  /** Cached screen positions of the places. Measuring them during a move would drop a frame. */
  private boxes: ReadonlyMap<number, DOMRect> | undefined;
  private readonly resources = new Disposer();
  private flights = 0;
  private arrivals = 0;
  private lastCheck = 0;
  private blastCount = 0;
  private heldPosition: number | undefined;
  /** Shows moves without animation, for a replay that is fast-forwarded. */
  instant = false;

  constructor(board: TileBoard) {
    this.current = board;
    const isWrong = isBoardFilledWrong(board);
    for (const position of [...board.slots, ...board.pool].keys()) {
      const look = isWrong && position < board.slots.length ? 'wrong' : 'normal';
      this.places.set(position, { tile: tileAt(board, position), arrival: 0, look, shakes: 0 });
    }
    const forgetBoxes = () => {
      this.boxes = undefined;
    };
    globalThis.addEventListener?.('resize', forgetBoxes);
    this.resources.add(() => globalThis.removeEventListener?.('resize', forgetBoxes));
  }

  get board(): TileBoard {
    return this.current;
  }

  /** Number of explosions shown so far. */
  get blasts(): number {
    return this.blastCount;
  }

  /** Applies a step and shows it. Returns the step, so that the caller sees what has changed. */
  apply<Step extends BoardStep>(step: Step | undefined): Step | undefined {
    if (!step || this.resources.disposed) return step;
    this.current = step.board;
    const isStill = this.instant || prefersReducedMotion();
    const slotCount = step.board.slots.length;
    const last = new Map(step.changes.map((change) => [change.position, change]));
    const offsets = new Map(
      [...last.values()].map(({ position, from }) => [
        position,
        isStill || from === this.heldPosition ? undefined : this.offsetFrom(from, position),
      ]),
    );
    const isBlast = !this.instant && step.isBlast === true;
    if (isBlast) {
      this.blastCount += 1;
      this.explode([...last.keys()]);
    }
    let placedAnimated: boolean | undefined;
    for (const { position, tile } of isBlast ? [] : last.values()) {
      const from = offsets.get(position);
      this.arrivals += 1;
      this.show(position, { tile, from, arrival: this.arrivals, look: 'normal' });
      if (position < slotCount && tile) placedAnimated = placedAnimated || from !== undefined;
    }
    if (placedAnimated !== undefined) {
      this.resources.after(placedAnimated ? placeSoundInFlight : placeSoundAtOnce, () =>
        playSound('audio/tile_place.mp3'),
      );
    }
    if (placedAnimated) {
      this.flights = performance.now() + flightTime;
      delayed(flightTime, beginMotion());
    }
    for (const listener of this.boardListeners) listener();
    if ([...last.keys()].some((position) => position < slotCount)) void this.checkBoardAnswer();
    return step;
  }

  /** Removes a bomb's letters from the screen when it explodes. */
  private explode(positions: readonly number[]): void {
    const isStill = prefersReducedMotion();
    // The player may have put a letter on one of these places in the meantime.
    const showAt = (position: number, change: Partial<PlaceView>) => {
      if (!tileAt(this.current, position)) this.show(position, change);
    };
    this.resources.after(isStill ? 0 : fuseTime, () => {
      playSound('audio/boost_bomb.mp3');
      if (!isStill) navigator.vibrate?.(30);
    });
    for (const [index, position] of positions.entries()) {
      const gone = { tile: undefined, from: undefined };
      if (isStill) {
        this.resources.after(0, () => showAt(position, { ...gone, look: 'normal' }));
        continue;
      }
      // One after the other: all in one frame would make it stutter.
      const delay = index * tearStep;
      this.resources.after(leanTime + delay, () => showAt(position, { look: 'doomed' }));
      this.resources.after(fuseTime + delay, () => showAt(position, { ...gone, look: 'torn' }));
      this.resources.after(fuseTime + delay + scrapTime, () => {
        if (this.viewOf(position).look === 'torn') this.show(position, { look: 'normal' });
      });
    }
  }

  /** Shows whether a full row is right or wrong, once its last tile has landed. */
  private async checkBoardAnswer(): Promise<void> {
    this.lastCheck += 1;
    const check = this.lastCheck;
    const isSolved = isBoardSolved(this.current);
    const isWrong = isBoardFilledWrong(this.current);
    const slots = [...this.current.slots.keys()];
    if (!isSolved && !isWrong) {
      for (const slot of slots) this.show(slot, { look: 'normal' });
      return;
    }
    const isOver = () => this.resources.disposed || check !== this.lastCheck;
    if (this.flightLeft > 0) await this.landed();
    if (isOver()) return;
    if (isWrong) {
      playSound('audio/guess_wrong_word.mp3');
      for (const slot of slots) this.show(slot, { look: 'wrong', shakes: this.viewOf(slot).shakes + 1 });
      return;
    }
    const endMotion = beginMotion();
    for (const slot of slots) {
      if (isOver()) break;
      this.show(slot, { look: 'correct' });
      playSound('audio/guess_correct_word.mp3');
      await delayMilliseconds(praiseStep);
    }
    endMotion();
  }

  /** Resolves when no tile is flying any more. */
  landed(): Promise<void> {
    return delayMilliseconds(this.flightLeft);
  }

  private get flightLeft(): number {
    return this.instant ? 0 : Math.max(0, this.flights - performance.now());
  }

  private show(position: number, change: Partial<PlaceView>): void {
    const before = this.viewOf(position);
    const after = { ...before, ...change };
    if (Object.keys(change).every((key) => before[key as keyof PlaceView] === after[key as keyof PlaceView]))
      return;
    this.places.set(position, after);
    for (const listener of this.listeners.get(position) ?? []) listener();
  }

  viewOf(position: number): PlaceView {
    return this.places.get(position) ?? emptyPlace;
  }

  watchPlace(position: number, onChange: () => void): () => void {
    const listeners = this.listeners.get(position) ?? new Set();
    this.listeners.set(position, listeners.add(onChange));
    return () => listeners.delete(onChange);
  }

  watchBoard(onChange: () => void): () => void {
    this.boardListeners.add(onChange);
    return () => this.boardListeners.delete(onChange);
  }

  /** Registers the element of a place. It doesn't move with its tiles. */
  setPlaceElement(position: number, element: Element | null): void {
    if (!element || this.elements.get(position) === element) return;
    this.elements.set(position, element);
    this.boxes = undefined;
  }

  placeElement(position: number): Element | undefined {
    return this.elements.get(position);
  }

  /** Call it when a finger touches a tile, so that the move itself needs no measuring. */
  measurePlaces(): ReadonlyMap<number, DOMRect> {
    this.boxes = new Map(
      [...this.elements].map(([position, element]) => [position, element.getBoundingClientRect()]),
    );
    return this.boxes;
  }

  private offsetFrom(from: number | undefined, to: number): FormerPlace | undefined {
    if (from === undefined) return undefined;
    const boxes = this.boxes ?? this.measurePlaces();
    const [source, target] = [boxes.get(from), boxes.get(to)];
    if (!source || !target) return undefined;
    return { x: source.x - target.x, y: source.y - target.y, inPool: from >= this.current.slots.length };
  }

  /**
   * Returns the place under a point, or the closest one within half a tile, if it accepts the tile from `from`. Thumbs
   * often let go between two places.
   */
  dropTargetAt({ x, y }: Offset, from: number): number | undefined {
    let closest: number | undefined;
    let shortest = Number.POSITIVE_INFINITY;
    for (const [position, { left, right, top, bottom, width }] of this.boxes ?? this.measurePlaces()) {
      const way = Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom));
      if (way > width / 2 || way >= shortest) continue;
      closest = position;
      shortest = way;
    }
    return closest !== undefined && closest !== from && this.acceptsDrop(closest) ? closest : undefined;
  }

  /** Pool places accept a tile only while they are empty, answer slots unless their letter is revealed. */
  private acceptsDrop(position: number): boolean {
    const tile = tileAt(this.current, position);
    return !tile || (position < this.current.slots.length && tile.state !== 'revealed');
  }

  /**
   * Calls `onDrop` to move the dragged tile, which then appears at its new place without flying. Returns true if the
   * board accepted the move.
   */
  drop(from: number, to: number, onDrop: (from: number, to: number) => void): boolean {
    const before = this.current;
    this.heldPosition = from;
    try {
      onDrop(from, to);
    } finally {
      this.heldPosition = undefined;
    }
    return this.current !== before;
  }

  close(): void {
    this.resources.dispose();
  }
}

const emptyPlace: PlaceView = { tile: undefined, arrival: 0, look: 'normal', shakes: 0 };
