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

/** A bomb's letters are `doomed` until it bangs; for a moment their places are `torn`. */
export type PlaceLook = 'normal' | 'wrong' | 'correct' | 'doomed' | 'torn';

/** A point or a way on the screen, in its pixels. */
export interface Offset {
  readonly x: number;
  readonly y: number;
}

/** How far a tile's former place lies from its new one. */
export interface FormerPlace extends Offset {
  readonly inPool: boolean;
}

/** What a place shows. A tile that arrives anew has another `arrival`. */
export interface PlaceView {
  readonly tile: LetterTile | undefined;
  readonly arrival: number;
  /** Where the tile flies or slides in from; absent for one that just stands there. */
  readonly from?: FormerPlace;
  readonly look: PlaceLook;
  /** Counts the times that the look became wrong: each is one shake. */
  readonly shakes: number;
}

export const flightTime = 750;
/** From the tap until a bomb bangs: so long its letters still stand there. */
export const fuseTime = 450;
/** When its letters begin to lean away. */
const fearTime = 280;
const tearStep = 20;
/** So long scraps and smoke are seen. */
const scrapTime = 900;
const placeSoundInFlight = 200;
const placeSoundAtOnce = 50;
const praiseStep = 200;

/**
 * A board on screen. State holders read `board` and hand the steps of its operations to `apply`; the
 * places show them, each on its own. The board never waits for the screen: moves may overlap flights.
 */
export class BoardStage {
  private current: TileBoard;
  private readonly places = new Map<number, PlaceView>();
  private readonly listeners = new Map<number, Set<() => void>>();
  private readonly boardListeners = new Set<() => void>();
  private readonly elements = new Map<number, Element>();
  /** Where the places stand. Measuring them in the middle of a move would cost it its frame. */
  private boxes: ReadonlyMap<number, DOMRect> | undefined;
  private readonly resources = new Disposer();
  private flights = 0;
  private arrivals = 0;
  private lastCheck = 0;
  private blastCount = 0;
  private heldPosition: number | undefined;
  /** Moves show at once and nobody waits for them: a replay that is fast-forwarded. */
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

  /** How many times letters were blown off the board, as far as it was shown. */
  get blasts(): number {
    return this.blastCount;
  }

  /** Takes a step over and shows it. Returns the step, so that the caller sees what the move did. */
  apply<Step extends BoardStep>(step: Step | undefined): Step | undefined {
    if (!step || this.resources.disposed) return step;
    this.current = step.board;
    const isStill = this.instant || prefersReducedMotion();
    const slotCount = step.board.slots.length;
    const last = new Map(step.changes.map((change) => [change.position, change]));
    const ways = new Map(
      [...last.values()].map(({ position, from }) => [
        position,
        isStill || from === this.heldPosition ? undefined : this.wayFrom(from, position),
      ]),
    );
    const isBlast = !this.instant && step.isBlast === true;
    if (isBlast) {
      this.blastCount += 1;
      this.explode([...last.keys()]);
    }
    let placedAnimated: boolean | undefined;
    for (const { position, tile } of isBlast ? [] : last.values()) {
      const from = ways.get(position);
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

  /** What a bomb takes away stands there until it bangs. */
  private explode(positions: readonly number[]): void {
    const isStill = prefersReducedMotion();
    // A letter may have come to one of these places meanwhile.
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
      // One after the other: all in one frame would be too much for it.
      const delay = index * tearStep;
      this.resources.after(fearTime + delay, () => showAt(position, { look: 'doomed' }));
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

  /** Resolves when no tile is in flight any more. */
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

  /** A place's element, which stands still while its tiles move. */
  setPlaceElement(position: number, element: Element | null): void {
    if (!element || this.elements.get(position) === element) return;
    this.elements.set(position, element);
    this.boxes = undefined;
  }

  placeElement(position: number): Element | undefined {
    return this.elements.get(position);
  }

  /** To be called when a finger comes down: the move that follows then has its frame to itself. */
  measurePlaces(): ReadonlyMap<number, DOMRect> {
    this.boxes = new Map(
      [...this.elements].map(([position, element]) => [position, element.getBoundingClientRect()]),
    );
    return this.boxes;
  }

  private wayFrom(from: number | undefined, to: number): FormerPlace | undefined {
    if (from === undefined) return undefined;
    const boxes = this.boxes ?? this.measurePlaces();
    const [source, target] = [boxes.get(from), boxes.get(to)];
    if (!source || !target) return undefined;
    return { x: source.x - target.x, y: source.y - target.y, inPool: from >= this.current.slots.length };
  }

  /** The place under a point that would take the tile from `from`. */
  dropTargetAt(point: Offset, from: number): number | undefined {
    for (const [position, { left, right, top, bottom }] of this.boxes ?? this.measurePlaces()) {
      if (position === from) continue;
      const isInside = point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
      if (isInside) return this.acceptsDrop(position) ? position : undefined;
    }
    return undefined;
  }

  /** Pool places take a tile while they are empty, answer slots unless their letter is revealed. */
  private acceptsDrop(position: number): boolean {
    const tile = tileAt(this.current, position);
    return !tile || (position < this.current.slots.length && tile.state !== 'revealed');
  }

  /**
   * Lets `onDrop` move the tile that the finger lays down, which then just stands there.
   * Returns whether the board took the move.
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
