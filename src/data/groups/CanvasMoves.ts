import { BackendError } from '../../backend/BackendError';
import { type Documents, serverTime, type Transaction } from '../../backend/Documents';
import { type CollectionName, kindOf, type RecordOf } from '../../records/collections';
import { documentPath, type IdsOf } from '../../records/documentPath';
import type { Group } from '../../records/groups/Group';
import { type GroupGuessData, groupGuessDataShape, groupSlotShape } from '../../records/groups/GroupSlot';
import type {
  BuyOutcome,
  CanvasRefusal,
  ClaimOutcome,
  DrawingKey,
  TurnKey,
} from '../../registry/contracts/GroupPlayService';
import type { InventoryService, WriteAlongside } from '../../registry/contracts/InventoryService';
import { openCollection } from '../openCollection';
import {
  canvasPrice,
  drawnBy,
  emptied,
  inUse,
  isDrawing,
  mayBuyCanvas,
  mayClaim,
  newBoughtSlot,
} from './canvasRules';
import { type GroupGuessResult, type GuessAttempt, guessStep, newGroupGuessData } from './guessRules';
import { isGroupMember } from './membershipRules';
import { transactInGroup } from './transactInGroup';
import { turnChanges } from './turnChanges';

/** Milliseconds after which a move is aborted. It is reported as failed only once it can't succeed any more. */
const moveTimeout = 10_000;

/** One player's moves on the canvases of groups. Each is a transaction. */
export class CanvasMoves {
  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
    private readonly inventory: Pick<InventoryService, 'inventory' | 'spendCoinsIn'>,
  ) {}

  claim(groupId: string, slotId: string): Promise<ClaimOutcome> {
    return this.move(groupId, async (transaction) => {
      const slot = await read(transaction, 'groups/slots', groupId, slotId);
      if (!slot || !mayClaim(slot)) return 'taken';
      transaction.update(documentPath('groups/slots', groupId, slotId), turnChanges(drawnBy(this.playerId)));
      return 'claimed';
    });
  }

  release({ groupId, slotId, turn }: TurnKey): Promise<'released' | 'over' | CanvasRefusal> {
    return this.move(groupId, async (transaction) => {
      const slot = await read(transaction, 'groups/slots', groupId, slotId);
      if (!slot || !isDrawing(slot, this.playerId, turn)) return 'over';
      this.touchGroup(transaction, groupId);
      transaction.update(documentPath('groups/slots', groupId, slotId), turnChanges(emptied(slot)));
      return 'released';
    });
  }

  buy(groupId: string): Promise<BuyOutcome> {
    const canvas = newBoughtSlot(this.playerId, groupId);
    return this.moveInGroup<BuyOutcome>(groupId, async (transaction, found) => {
      const group = await found;
      if (!group || !isGroupMember(group, this.playerId)) return 'removed';
      // Another member may buy one at the same time. The backend refuses one too many, and this runs again.
      const slots = await openCollection(this.documents, 'groups/slots', groupId).query({ where: inUse });
      if (!mayBuyCanvas(slots)) return 'limit';
      if (this.inventory.inventory.coins < canvasPrice) return 'insufficientCoins';
      transaction.set(documentPath('groups/slots', groupId, canvas.id), groupSlotShape.write(canvas));
      this.touchGroup(transaction, groupId);
      this.inventory.spendCoinsIn(transaction, canvasPrice);
      return canvas;
    });
  }

  guess(
    key: DrawingKey,
    attempt: GuessAttempt,
    alongside?: WriteAlongside,
  ): Promise<GroupGuessResult | CanvasRefusal> {
    const { id, groupId, slotId } = key;
    return this.moveInGroup<GroupGuessResult | CanvasRefusal>(groupId, async (transaction, found) => {
      const guessesPath = documentPath('groups/slots/guess_data', groupId, slotId, id);
      // The player waits for the result, so all of them are read at once.
      const [group, slot, guesses, own] = await Promise.all([
        found,
        read(transaction, 'groups/slots', groupId, slotId),
        read(transaction, 'groups/slots/guess_data', groupId, slotId, id),
        read(transaction, 'drawings_v3/group_guess', id, this.playerId),
      ]);
      if (!group || !isGroupMember(group, this.playerId)) return 'removed';
      if (!slot || !guesses) return 'failed';
      const scene = { playerId: this.playerId, drawingId: id, group, slot, guesses, own };
      const step = guessStep(scene, attempt);
      if (step.own) this.storeOwn(transaction, id, own !== undefined, step.own);
      if (step.own?.guessed) alongside?.(transaction);
      if (step.guesses) {
        const { guessedPlayers, giveupPlayers, firstGuess, lastGuessBy } = step.guesses;
        const changes = { guessedPlayers, giveupPlayers, firstGuess, lastGuessBy };
        transaction.update(guessesPath, { ...changes, updatedAt: serverTime() });
      }
      if (step.turn) {
        transaction.update(documentPath('groups/slots', groupId, slotId), turnChanges(step.turn));
      }
      return step.result;
    });
  }

  /** Stores that the player has started to guess or has skipped the drawing. */
  startGuess({ id, groupId, slotId }: DrawingKey, isSkipped: boolean): Promise<unknown> {
    return this.move(groupId, async (transaction) => {
      const path = documentPath('drawings_v3/group_guess', id, this.playerId);
      const { data } = await transaction.get(path);
      if (data) {
        const change = isSkipped ? { skipped: true } : { startAt: serverTime() };
        transaction.update(path, { ...change, updatedAt: serverTime() });
        return;
      }
      const own = { ...newGroupGuessData(groupId, slotId), skipped: isSkipped };
      transaction.set(path, groupGuessDataShape.write(own));
    });
  }

  private storeOwn(transaction: Transaction, drawingId: string, isKnown: boolean, own: GroupGuessData): void {
    const path = documentPath('drawings_v3/group_guess', drawingId, this.playerId);
    if (!isKnown) {
      transaction.set(path, groupGuessDataShape.write(own));
      return;
    }
    const { giveupCount, rewardPoints, guessed, skipped } = own;
    transaction.update(path, { giveupCount, rewardPoints, guessed, skipped, updatedAt: serverTime() });
  }

  private touchGroup(transaction: Transaction, groupId: string): void {
    transaction.update(documentPath('groups', groupId), { updatedAt: serverTime() });
  }

  private move<Answer>(
    groupId: string,
    run: (transaction: Transaction) => Promise<Answer>,
  ): Promise<Answer | CanvasRefusal> {
    return this.settle(groupId, this.documents.transaction(run, { timeout: moveTimeout }));
  }

  /** For moves that depend on the group. */
  private moveInGroup<Answer>(
    groupId: string,
    run: (transaction: Transaction, group: Promise<Group | undefined>) => Promise<Answer>,
  ): Promise<Answer | CanvasRefusal> {
    // The canvas of a group that has just been deleted is missing, too.
    const isOutdated = (answer: Answer) => answer === 'removed' || answer === 'failed';
    return this.settle(groupId, transactInGroup(this.documents, groupId, run, isOutdated));
  }

  private async settle<Answer>(groupId: string, move: Promise<Answer>): Promise<Answer | CanvasRefusal> {
    try {
      return await move;
    } catch (error) {
      console.error('A move on a canvas could not be made', error);
      const isRefused = error instanceof BackendError && error.code === 'permission-denied';
      return isRefused && !(await this.isMember(groupId)) ? 'removed' : 'failed';
    }
  }

  private async isMember(groupId: string): Promise<boolean> {
    const group = await openCollection(this.documents, 'groups')
      .get(groupId)
      .catch(() => undefined);
    return group !== undefined && isGroupMember(group, this.playerId);
  }
}

async function read<Name extends CollectionName>(
  transaction: Transaction,
  name: Name,
  ...ids: IdsOf<Name>
): Promise<RecordOf<Name> | undefined> {
  const { data, id } = await transaction.get(documentPath(name, ...ids));
  return data && kindOf(name).read(data, id);
}
