import { BehaviorSubject, distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { isNetworkFailure } from '../../backend/BackendError';
import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { type GroupDrawing, groupDrawingToMap } from '../../records/DrawingData';
import { documentPath } from '../../records/documentPath';
import {
  emptyGroupGuessData,
  emptyGroupSlot,
  emptySlotGuessData,
  type GroupGuessData,
  type GroupSlot,
  type SlotGuessData,
} from '../../records/groups/GroupSlot';
import type {
  BuyOutcome,
  CanvasRefusal,
  ClaimOutcome,
  DrawingKey,
  GroupPlayService,
  HangOutcome,
  TurnKey,
} from '../../registry/contracts/GroupPlayService';
import type { InventoryService, WriteAlongside } from '../../registry/contracts/InventoryService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { tryUntilDone } from '../../state/tryUntilDone';
import { uploadDrawing } from '../drawings/uploadDrawing';
import { outcomeOfRefusal } from '../games/TurnOutcome';
import { openCollection } from '../openCollection';
import { liveDocument, liveQuery, SharedStreams } from '../streams';
import { CanvasMoves } from './CanvasMoves';
import { canvasPrice, inUse, isDrawing, turnOf } from './canvasRules';
import type { GroupGuessResult, GuessAttempt } from './guessRules';

export interface LiveGroupPlayOptions {
  readonly documents: Documents;
  readonly player: Pick<OwnPlayer, 'playerId'>;
  readonly inventory: Pick<InventoryService, 'inventory' | 'spendCoinsIn' | 'logCoinTransaction'>;
}

export class LiveGroupPlay implements GroupPlayService {
  private readonly moves: CanvasMoves;
  private readonly slots: SharedStreams<readonly GroupSlot[]>;
  /** Turns that the player has won on this phone with a first right answer, by canvas id. */
  private readonly won = new Map<string, TurnKey>();
  private isClosed = false;

  readonly sendingSlots = new BehaviorSubject<ReadonlySet<string>>(new Set());

  constructor(private readonly options: LiveGroupPlayOptions) {
    const { documents, player, inventory } = options;
    this.moves = new CanvasMoves(documents, player.playerId, inventory);
    this.slots = new SharedStreams((groupId) =>
      liveQuery(openCollection(documents, 'groups/slots', groupId), { where: inUse }),
    );
  }

  close(): void {
    this.isClosed = true;
    this.slots.close();
    this.sendingSlots.complete();
  }

  slotsStream = (groupId: string): Observable<readonly GroupSlot[]> => this.slots.of(groupId);

  slotStream = (groupId: string, slotId: string): Observable<GroupSlot> =>
    this.slots.of(groupId).pipe(
      map((slots) => slots.find(({ id }) => id === slotId)),
      distinctUntilChanged(),
      switchMap((slot) => (slot ? of(slot) : this.usedUpSlotStream(groupId, slotId))),
    );

  async loadGroupSlots(groupId: string): Promise<readonly GroupSlot[]> {
    try {
      return await openCollection(this.options.documents, 'groups/slots', groupId).query({ where: inUse });
    } catch (error) {
      console.error(`The canvases of ${groupId} cannot be read`, error);
      return [];
    }
  }

  claimSlot = (groupId: string, slotId: string): Promise<ClaimOutcome> => this.moves.claim(groupId, slotId);

  async releaseSlotClaim(turn: TurnKey): Promise<boolean> {
    return (await this.moves.release(turn)) === 'released';
  }

  async giveUpOtherClaimedSlots(groupId: string, slotId: string): Promise<void> {
    for (const turn of [...this.won.values()]) {
      if (turn.slotId === slotId) this.won.delete(slotId);
      else if (turn.groupId === groupId && (await this.moves.release(turn)) !== 'failed') {
        this.won.delete(turn.slotId);
      }
    }
  }

  async addBoughtSlot(groupId: string): Promise<BuyOutcome> {
    const bought = await this.moves.buy(groupId);
    if (typeof bought !== 'string') {
      this.options.inventory.logCoinTransaction('spend', 'GroupGamesAddCanvas', -canvasPrice);
    }
    return bought;
  }

  sendHeartbeat({ groupId, slotId, turn }: TurnKey, beat: number): void {
    const { documents, player } = this.options;
    const where = { gid: groupId, sid: slotId, tts: turn };
    openCollection(documents, 'heartbeats')
      .set(player.playerId, { type: 'groupDraw', ts: Timestamp.now(), beat, ...where })
      .catch((error) => console.error('A heartbeat could not be sent', error));
  }

  async hangDrawing(drawing: GroupDrawing, signal?: AbortSignal): Promise<HangOutcome> {
    const { documents } = this.options;
    const { id, groupId, slotId } = drawing;
    try {
      await uploadDrawing(documents, id, groupDrawingToMap(drawing), signal);
      // It is stored, so a bad connection only delays the news whether it was in time.
      const guesses = await tryUntilDone(
        () => documents.get(documentPath('groups/slots/guess_data', groupId, slotId, id)),
        () => !this.isClosed,
        isNetworkFailure,
      );
      if (!guesses) return 'failed';
      // Nobody can guess a drawing that arrived too late.
      return guesses.exists ? 'up' : 'late';
    } catch (error) {
      console.error('A drawing could not be stored', error);
      return outcomeOfRefusal(error) === 'outdated' ? 'outdated' : 'failed';
    }
  }

  setSending(slotId: string, isSending: boolean): void {
    const sending = new Set(this.sendingSlots.value);
    if (isSending) sending.add(slotId);
    else sending.delete(slotId);
    this.sendingSlots.next(sending);
  }

  watchSlotGuessData({ id, groupId, slotId }: DrawingKey): Observable<SlotGuessData> {
    const guesses = openCollection(this.options.documents, 'groups/slots/guess_data', groupId, slotId);
    return liveDocument(guesses, id).pipe(map((found) => found ?? emptySlotGuessData));
  }

  watchPlayerGroupGuess(drawingId: string): Observable<GroupGuessData> {
    const { documents, player } = this.options;
    const own = openCollection(documents, 'drawings_v3/group_guess', drawingId);
    return liveDocument(own, player.playerId).pipe(map((found) => found ?? emptyGroupGuessData));
  }

  async startGroupGuess(key: DrawingKey): Promise<void> {
    await this.moves.startGuess(key, false);
  }

  async skipGroupGuess(key: DrawingKey): Promise<void> {
    await this.moves.startGuess(key, true);
  }

  async submitGroupGuess(
    key: DrawingKey,
    attempt: GuessAttempt,
    alongside?: WriteAlongside,
  ): Promise<GroupGuessResult | CanvasRefusal> {
    const result = await this.moves.guess(key, attempt, alongside);
    if (typeof result !== 'string' && result.firstGuess) await this.noteWonTurn(key);
    return result;
  }

  /** Players may still be guessing its last drawing. */
  private usedUpSlotStream(groupId: string, slotId: string): Observable<GroupSlot> {
    const slots = openCollection(this.options.documents, 'groups/slots', groupId);
    return liveDocument(slots, slotId).pipe(map((slot) => slot ?? emptyGroupSlot));
  }

  /**
   * Remembers a won turn, so that it can be released when the player doesn't want it. Otherwise the canvas stays
   * blocked until the heartbeat times out.
   */
  private async noteWonTurn({ groupId, slotId }: DrawingKey): Promise<void> {
    const slots = openCollection(this.options.documents, 'groups/slots', groupId);
    const slot = await slots.get(slotId).catch(() => undefined);
    if (slot && isDrawing(slot, this.options.player.playerId)) {
      this.won.set(slotId, { groupId, slotId, turn: turnOf(slot) });
    }
  }
}
