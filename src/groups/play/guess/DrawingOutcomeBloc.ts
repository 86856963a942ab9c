import {
  combineLatest,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  of,
  switchMap,
  timeout,
  timer,
} from 'rxjs';
import { isUp, turnOf } from '../../../data/groups/canvasRules';
import { racePointsOf } from '../../../data/groups/goalRules';
import { type GroupGuessResult, guessStep } from '../../../data/groups/guessRules';
import type { GroupDrawing } from '../../../records/DrawingData';
import type { Group } from '../../../records/groups/Group';
import {
  emptyGroupGuessData,
  emptyGroupSlot,
  emptySlotGuessData,
  type GroupGuessData,
} from '../../../records/groups/GroupSlot';
import { GroupGoals } from '../../../registry/contracts/GroupGoals';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { GroupsService } from '../../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { Bloc } from '../../../state/Bloc';
import { type DrawingOutcome, drawingOutcome } from './drawingOutcome';

export interface DrawingOutcomeState {
  readonly outcome: DrawingOutcome;
  /** True once the player has been told about the outcome. */
  readonly isTold: boolean;
}

export type DrawingOutcomeEvent =
  { readonly type: 'OutcomeChangedEvent'; readonly outcome: DrawingOutcome } | { readonly type: 'ToldEvent' };

/**
 * Milliseconds. The canvas updates before the guesses do. Waits this long before reporting a loss, since it may be
 * another member's win.
 */
const lossDelay = 1000;
const outcomeTimeout = 3000;

/** Follows the outcome of a drawing while the player guesses it. */
export class DrawingOutcomeBloc extends Bloc<DrawingOutcomeEvent, DrawingOutcomeState> {
  slot = emptyGroupSlot;
  guesses = emptySlotGuessData;
  /** The player's attempts on all phones. */
  own: GroupGuessData = emptyGroupGuessData;
  /** The group's last streak above 0, even if it has been lost since. */
  latestStreak = 0;
  /** The player's points in the current race. */
  racePoints = 0;
  private hungAt: number | undefined;
  private readonly playerId = service(OwnPlayer).playerId;

  constructor(
    public group: Group,
    private readonly drawing: GroupDrawing,
    onOwnTry: (own: GroupGuessData) => void,
  ) {
    super({ outcome: 'open', isTold: false });
    const play = service(GroupPlayService);
    const { id, groupId, slotId } = drawing;
    const outcomes = combineLatest([play.slotStream(groupId, slotId), play.watchSlotGuessData(drawing)]).pipe(
      map(([slot, guesses]) => {
        if (isUp(slot, id)) this.hungAt = turnOf(slot);
        this.slot = slot;
        this.guesses = guesses;
        return drawingOutcome(id, slot, guesses, this.hungAt);
      }),
      distinctUntilChanged(),
      switchMap((outcome) =>
        outcome === 'lost' || outcome === 'expired' ? timer(lossDelay).pipe(map(() => outcome)) : of(outcome),
      ),
    );
    this.resources.add(outcomes.subscribe((outcome) => this.add({ type: 'OutcomeChangedEvent', outcome })));
    this.resources.add(
      play.watchPlayerGroupGuess(id).subscribe((own) => {
        this.own = own;
        onOwnTry(own);
      }),
    );
    this.resources.add(
      service(GroupsService)
        .groupStream(groupId)
        .subscribe((group) => {
          if (!group) return;
          this.group = group;
          if (group.currentStreak > 0) this.latestStreak = group.currentStreak;
        }),
    );
    this.resources.add(
      service(GroupGoals)
        .racesStream(groupId)
        .subscribe({
          next: (races) => {
            this.racePoints = racePointsOf(races, this.playerId);
          },
          error: (error) => console.error('A race cannot be followed', error),
        }),
    );
  }

  /** Returns what the player and the group would lose by giving up now. */
  get priceOfGivingUp(): GroupGuessResult {
    const { playerId, drawing, group, slot, guesses, own } = this;
    const scene = { playerId, drawingId: drawing.id, group, slot, guesses, own };
    return guessStep(scene, { isSolved: false, giveUpsBefore: own.giveupCount }).result;
  }

  /** Waits until the outcome is known, since the response to a guess may arrive before the canvas updates. */
  async decided(): Promise<void> {
    const decided = this.changes.pipe(
      filter(({ outcome }) => outcome !== 'open'),
      timeout(outcomeTimeout),
    );
    await firstValueFrom(decided).catch(() => undefined);
  }

  protected handle(event: DrawingOutcomeEvent): void {
    if (event.type === 'ToldEvent') this.emit({ ...this.state, isTold: true });
    else this.emit({ outcome: event.outcome, isTold: false });
  }
}
