import type { Observable } from 'rxjs';
import type { GroupGuessResult, GuessAttempt } from '../../data/groups/guessRules';
import type { GroupDrawing } from '../../records/DrawingData';
import type { GroupGuessData, GroupSlot, SlotGuessData } from '../../records/groups/GroupSlot';
import { serviceKey } from '../Registry';
import type { WriteAlongside } from './InventoryService';

/** One turn on one canvas. `turnOf` returns a canvas's current one. */
export interface TurnKey {
  readonly groupId: string;
  readonly slotId: string;
  readonly turn: number;
}

/** A drawing with the canvas that it belongs to or belonged to. */
export type DrawingKey = Pick<GroupDrawing, 'id' | 'groupId' | 'slotId'>;

/** 'removed': the player is no longer in the group. 'failed': nothing has changed, and the player may try again. */
export type CanvasRefusal = 'removed' | 'failed';
export type ClaimOutcome = 'claimed' | 'taken' | CanvasRefusal;
export type BuyOutcome = GroupSlot | 'limit' | 'insufficientCoins' | CanvasRefusal;
/**
 * 'late': the turn was over, so only its artist can see the drawing. 'outdated': the backend's rules are newer than this
 * app. After 'outdated' and 'failed' the drawing can be sent again.
 */
export type HangOutcome = 'up' | 'late' | 'outdated' | 'failed';

/**
 * Drawing and guessing on the canvases that a group shares. `data/groups/canvasRules` and `guessRules` have the
 * rules. Methods that change something return within seconds. Repeating them is safe: the change happens once.
 */
export interface GroupPlayService {
  /** Emits the canvases in use. The group's statistics have what was drawn on the others. */
  slotsStream(groupId: string): Observable<readonly GroupSlot[]>;
  /** Reads the canvases in use once. Returns none if they can't be read. */
  loadGroupSlots(groupId: string): Promise<readonly GroupSlot[]>;
  /** Emits `emptyGroupSlot` while there is no such canvas. */
  slotStream(groupId: string, slotId: string): Observable<GroupSlot>;

  /** Starts a turn on an empty canvas. */
  claimSlot(groupId: string, slotId: string): Promise<ClaimOutcome>;
  /** Gives up a turn. Does nothing if it is over already. */
  releaseSlotClaim(turn: TurnKey): Promise<boolean>;
  /** Gives up turns that the player won on this phone but left for another canvas. */
  giveUpOtherClaimedSlots(groupId: string, slotId: string): Promise<void>;
  addBoughtSlot(groupId: string): Promise<BuyOutcome>;
  /** Tells the group that the player is still drawing. */
  sendHeartbeat(turn: TurnKey, beat: number): void;

  /** Stores the drawing, and shows it on its canvas if the turn isn't over. The signal cancels it. */
  hangDrawing(drawing: GroupDrawing, signal?: AbortSignal): Promise<HangOutcome>;
  /** Ids of canvases whose drawing this phone still has to send. */
  readonly sendingSlots: Observable<ReadonlySet<string>>;
  setSending(slotId: string, isSending: boolean): void;

  watchSlotGuessData(key: DrawingKey): Observable<SlotGuessData>;
  /** Emits the player's own attempts. */
  watchPlayerGroupGuess(drawingId: string): Observable<GroupGuessData>;
  startGroupGuess(key: DrawingKey): Promise<void>;
  skipGroupGuess(key: DrawingKey): Promise<void>;
  /**
   * Submits a guess. The first player who is right draws next, unless this was the canvas's last drawing. `alongside`
   * writes the reward of a right guess in the same step, so that a repeated request earns nothing.
   */
  submitGroupGuess(
    key: DrawingKey,
    attempt: GuessAttempt,
    alongside?: WriteAlongside,
  ): Promise<GroupGuessResult | CanvasRefusal>;
}
export const GroupPlayService = serviceKey<GroupPlayService>('GroupPlayService');
