import type { Observable } from 'rxjs';
import type { GroupGuessResult, GuessAttempt } from '../../data/groups/guessRules';
import type { GroupDrawing } from '../../records/DrawingData';
import type { GroupGuessData, GroupSlot, SlotGuessData } from '../../records/groups/GroupSlot';
import { serviceKey } from '../Registry';
import type { WriteAlongside } from './InventoryService';

/** One turn on one canvas; `turnOf` tells a canvas's present one. */
export interface TurnKey {
  readonly groupId: string;
  readonly slotId: string;
  readonly turn: number;
}

/** Where a drawing hangs or hung. */
export type DrawingKey = Pick<GroupDrawing, 'id' | 'groupId' | 'slotId'>;

/** 'removed': the player isn't in the group any more. 'failed': it didn't happen, and may be tried again. */
export type CanvasRefusal = 'removed' | 'failed';
export type ClaimOutcome = 'claimed' | 'taken' | CanvasRefusal;
export type BuyOutcome = GroupSlot | 'limit' | 'insufficientCoins' | CanvasRefusal;
/** 'late': the turn was over, so the drawing is its artist's alone. */
export type HangOutcome = 'up' | 'late' | 'failed';

/**
 * Play on the canvases that a group shares; `data/groups/canvasRules` and `guessRules` tell how they live. What
 * changes something answers within seconds, and may be repeated: it happens once.
 */
export interface GroupPlayService {
  slotsStream(groupId: string): Observable<readonly GroupSlot[]>;
  /** `emptyGroupSlot` while there is none. */
  slotStream(groupId: string, slotId: string): Observable<GroupSlot>;

  /** Begins a turn on an empty canvas. */
  claimSlot(groupId: string, slotId: string): Promise<ClaimOutcome>;
  /** Gives a turn back; nothing happens when it is over already. */
  releaseSlotClaim(turn: TurnKey): Promise<boolean>;
  /** Gives back the turns won on this phone that the player has passed over for another canvas. */
  giveUpOtherClaimedSlots(groupId: string, slotId: string): Promise<void>;
  addBoughtSlot(groupId: string): Promise<BuyOutcome>;
  /** Tells the group that the player is still at work. */
  sendHeartbeat(turn: TurnKey, beat: number): void;

  /** Stores the drawing, which puts it on its canvas if the turn still lasts. The signal takes it back. */
  hangDrawing(drawing: GroupDrawing, signal?: AbortSignal): Promise<HangOutcome>;
  /** Canvases whose drawing this phone has still to send. */
  readonly sendingSlots: Observable<ReadonlySet<string>>;
  setSending(slotId: string, isSending: boolean): void;

  watchSlotGuessData(key: DrawingKey): Observable<SlotGuessData>;
  /** The player's own tries. */
  watchPlayerGroupGuess(drawingId: string): Observable<GroupGuessData>;
  startGroupGuess(key: DrawingKey): Promise<void>;
  skipGroupGuess(key: DrawingKey): Promise<void>;
  /**
   * After a first right answer the player draws next, unless the canvas has had its last drawing. `alongside` is for
   * what a right answer earns: it is written with the answer, so that a repeated one earns nothing.
   */
  submitGroupGuess(
    key: DrawingKey,
    attempt: GuessAttempt,
    alongside?: WriteAlongside,
  ): Promise<GroupGuessResult | CanvasRefusal>;
}
export const GroupPlayService = serviceKey<GroupPlayService>('GroupPlayService');
