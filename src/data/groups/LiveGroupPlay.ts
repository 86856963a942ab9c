import { BehaviorSubject, firstValueFrom, map, type Observable } from 'rxjs';
import { type Documents, deleteField, serverTime, type Transaction } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import { TypedCollection } from '../../backend/TypedCollection';
import { type GroupDrawing, groupDrawingToMap, readGroupDrawingMap } from '../../records/DrawingData';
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
  DrawingPage,
  DrawingPlace,
  GroupPlayService,
  HangOutcome,
  TurnKey,
} from '../../registry/contracts/GroupPlayService';
import type { GroupsService } from '../../registry/contracts/GroupsService';
import type { InventoryService } from '../../registry/contracts/InventoryService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import type { Players } from '../../registry/contracts/Players';
import { openCollection } from '../openCollection';
import { liveDocument, liveQuery, SharedStreams } from '../streams';
import { CanvasMoves } from './CanvasMoves';
import { canvasPrice, isDrawing, turnOf } from './canvasRules';
import type { GroupGuessResult, GuessAttempt } from './guessRules';

export interface LiveGroupPlayOptions {
  readonly documents: Documents;
  readonly player: Pick<OwnPlayer, 'playerId' | 'currentPlayer'>;
  readonly inventory: Pick<InventoryService, 'inventory' | 'spendCoinsIn' | 'logCoinTransaction'>;
  readonly groups: Pick<GroupsService, 'groupMembersStream'>;
  readonly players: Pick<Players, 'fetchPlayer'>;
}

const pageSize = 10;
const weekMillis = 7 * 24 * 3_600_000;

export class LiveGroupPlay implements GroupPlayService {
  private readonly moves: CanvasMoves;
  private readonly slots: SharedStreams<readonly GroupSlot[]>;
  private readonly drawings: TypedCollection<GroupDrawing>;
  /** Turns that fell to this phone with a first right answer. */
  private readonly won = new Map<string, TurnKey>();

  readonly sendingSlots = new BehaviorSubject<ReadonlySet<string>>(new Set());

  constructor(private readonly options: LiveGroupPlayOptions) {
    const { documents, player, inventory } = options;
    this.moves = new CanvasMoves(documents, player.playerId, inventory);
    this.slots = new SharedStreams((groupId) =>
      liveQuery(openCollection(documents, 'groups/slots', groupId), {}),
    );
    this.drawings = new TypedCollection(documents, ['drawings_v3'], {
      read: readGroupDrawingMap,
      write: groupDrawingToMap,
    });
  }

  close(): void {
    this.slots.close();
    this.sendingSlots.complete();
  }

  slotsStream = (groupId: string): Observable<readonly GroupSlot[]> => this.slots.of(groupId);

  slotStream = (groupId: string, slotId: string): Observable<GroupSlot> =>
    this.slots.of(groupId).pipe(map((slots) => slots.find(({ id }) => id === slotId) ?? emptyGroupSlot));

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
      this.options.inventory.logCoinTransaction('spend', 'buy_canvas', -canvasPrice);
    }
    return bought;
  }

  sendHeartbeat({ groupId, slotId, turn }: TurnKey, beat: number): void {
    const { documents, player } = this.options;
    const where = { gid: groupId, sid: slotId, tts: turn };
    openCollection(documents, 'heartbeats')
      .set(player.playerId, { type: 'groupDraw', ts: Timestamp.now(), beat, ...where })
      .catch((error) => console.error('A sign of life was lost', error));
  }

  async hangDrawing(drawing: GroupDrawing, signal?: AbortSignal): Promise<HangOutcome> {
    const store = async (transaction: Transaction) => {
      transaction.set(this.drawings.document(drawing.id), groupDrawingToMap(drawing));
    };
    try {
      await this.options.documents.transaction(store, signal && { signal });
      return (await this.fetchGroupDrawing(drawing.id)) ? 'up' : 'late';
    } catch (error) {
      console.error('A drawing could not be stored', error);
      return 'failed';
    }
  }

  setSending(slotId: string, isSending: boolean): void {
    const sending = new Set(this.sendingSlots.value);
    if (isSending) sending.add(slotId);
    else sending.delete(slotId);
    this.sendingSlots.next(sending);
  }

  async fetchGroupDrawing(drawingId: string): Promise<GroupDrawing | undefined> {
    const { data } = await this.options.documents.get(this.drawings.document(drawingId));
    return typeof data?.sid === 'string' ? readGroupDrawingMap(data) : undefined;
  }

  watchSlotGuessData({ id, groupId, slotId }: DrawingPlace): Observable<SlotGuessData> {
    const guesses = openCollection(this.options.documents, 'groups/slots/guess_data', groupId, slotId);
    return liveDocument(guesses, id).pipe(map((found) => found ?? emptySlotGuessData));
  }

  watchPlayerGroupGuess(drawingId: string): Observable<GroupGuessData> {
    const { documents, player } = this.options;
    const own = openCollection(documents, 'drawings_v3/group_guess', drawingId);
    return liveDocument(own, player.playerId).pipe(map((found) => found ?? emptyGroupGuessData));
  }

  async startGroupGuess(place: DrawingPlace): Promise<void> {
    await this.moves.startGuess(place, false);
  }

  async skipGroupGuess(place: DrawingPlace): Promise<void> {
    await this.moves.startGuess(place, true);
  }

  async submitGroupGuess(
    place: DrawingPlace,
    attempt: GuessAttempt,
  ): Promise<GroupGuessResult | CanvasRefusal> {
    const result = await this.moves.guess(place, attempt);
    if (typeof result !== 'string' && result.firstGuess) await this.noteWonTurn(place);
    return result;
  }

  touchMemberLastSeen(groupId: string): void {
    const { documents, player } = this.options;
    openCollection(documents, 'groups/members', groupId)
      .update(player.playerId, [[['lastSeen'], serverTime()]])
      .catch((error) => console.error('A visit to a group was not noted', error));
  }

  async recentGroupWords(groupId: string): Promise<readonly string[]> {
    const drawings = await this.queryDrawings(groupId).catch((error) => {
      console.error('The latest words of a group cannot be read', error);
      return [];
    });
    return drawings.map(({ meta }) => meta.word.word);
  }

  async groupAverageLevel(groupId: string): Promise<number> {
    const { groups, players, player } = this.options;
    const members = await firstValueFrom(groups.groupMembersStream(groupId), { defaultValue: [] });
    const since = Date.now() - weekMillis;
    const recent = members.filter(({ lastSeen }) => lastSeen !== undefined && lastSeen.toMillis() > since);
    const records = await Promise.all(recent.map(({ playerId }) => players.fetchPlayer(playerId)));
    const levels = records.filter(({ user }) => user.id !== '').map(({ user }) => user.level ?? 0);
    const sum = levels.reduce((total, level) => total + level, 0);
    return sum > 0 ? Math.floor(sum / levels.length) : (player.currentPlayer.user.level ?? 0);
  }

  async groupDrawingsPage(groupId: string, from?: GroupDrawing): Promise<DrawingPage> {
    const slots = await firstValueFrom(this.slots.of(groupId), { defaultValue: [] });
    const onCanvases = new Set(slots.map(({ turnDrawingKey }) => turnDrawingKey));
    let next = from;
    do {
      const page = await this.queryDrawings(groupId, next);
      const drawings = page.filter(({ id, archived }) => !archived && !onCanvases.has(id));
      next = page.length < pageSize ? undefined : page.at(-1);
      if (drawings.length > 0) return { drawings, next };
    } while (next);
    return { drawings: [], next };
  }

  archivedGroupDrawingsStream(groupId: string): Observable<readonly GroupDrawing[]> {
    const where = [
      { field: ['gid'], is: '==', value: groupId },
      { field: ['archived'], is: '==', value: true },
    ] as const;
    return liveQuery(this.drawings, { where });
  }

  async setDrawingArchived(drawingId: string, isArchived: boolean): Promise<boolean> {
    try {
      await this.drawings.update(drawingId, [[['archived'], isArchived || deleteField()]]);
      return true;
    } catch (error) {
      console.error('A drawing could not be moved to or from the archive', error);
      return false;
    }
  }

  private queryDrawings(groupId: string, after?: GroupDrawing): Promise<GroupDrawing[]> {
    return this.drawings.query({
      where: [{ field: ['gid'], is: '==', value: groupId }],
      orderBy: [{ field: ['meta', 'ct'], descending: true }],
      limit: pageSize,
      ...(after && { startAfter: [after.meta.createdAt] }),
    });
  }

  /** Without it the turn falls to silence, should the player pass it over. */
  private async noteWonTurn({ groupId, slotId }: DrawingPlace): Promise<void> {
    const slots = openCollection(this.options.documents, 'groups/slots', groupId);
    const slot = await slots.get(slotId).catch(() => undefined);
    if (slot && isDrawing(slot, this.options.player.playerId)) {
      this.won.set(slotId, { groupId, slotId, turn: turnOf(slot) });
    }
  }
}
