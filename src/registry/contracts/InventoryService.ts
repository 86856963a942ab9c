import type { Observable } from 'rxjs';
import type { WriteBatch } from '../../backend/Documents';
import type { Boost } from '../../records/boosts';
import type { PlayerInventoryResult } from '../../records/enumerations';
import type { InventoryChange, OwnedColor, PlayerInventory } from '../../records/PlayerInventory';
import type { PowerupCounts } from '../../records/PowerupCounts';
import { serviceKey } from '../Registry';

/** Writes that are carried out together with a change of the inventory, or not at all. */
export type WriteAlongside = (batch: WriteBatch) => void;

/**
 * The player's coins, boosts and colours; the one place where they change. Every change counts at once and
 * is sent by itself, also offline. Hand out what was paid for only on 'success'.
 * Should the backend refuse a change later on, it is taken back here and the player is told.
 */
export interface InventoryService {
  /** `emptyPlayerInventory`, with -1 for every count, until it is loaded. */
  readonly inventory: PlayerInventory;
  /** The latest inventory first, from the moment it is loaded. */
  readonly states: Observable<PlayerInventory>;

  /** For play: 0 to 100 coins. Rewards go through `grantReward`. */
  earnCoins(amount: number, source: string): PlayerInventoryResult;
  spendCoins(amount: number, source: string): PlayerInventoryResult;
  spendBoost(boost: Boost): PlayerInventoryResult;
  applyPowerupDelta(change: PowerupCounts): PlayerInventoryResult;
  /** A drawing was sent: it costs one drawing of each of its colours. */
  consumeDrawingColors(colors: Iterable<number>): PlayerInventoryResult;

  /** Coins, colours and boosts in one change. */
  applyInventoryChange(
    coinDelta: number,
    colors?: readonly OwnedColor[],
    powerups?: PowerupCounts,
    alongside?: WriteAlongside,
  ): PlayerInventoryResult;
  updateInventory(colors?: readonly OwnedColor[], powerups?: PowerupCounts): PlayerInventoryResult;

  /**
   * Takes coins within another write, for what exists only once it is stored: both happen or neither. The balance
   * follows then. The backend refuses the write when there are too few.
   */
  spendCoinsIn(batch: WriteBatch, amount: number): void;

  /**
   * Gives what a reward brings into the purse, whatever its size. What marks it as collected belongs into
   * `alongside`: then it is given once. Resolves when that is stored, or with false when it was refused and taken back.
   */
  grantReward(gain: InventoryChange, source: string, alongside?: WriteAlongside): Promise<boolean>;

  /** Gives a new player the first inventory; one that exists stays. Fails when that can't be done. */
  createPlayerInventory(): Promise<void>;
  logCoinTransaction(type: 'earn' | 'spend', source: string, delta: number): void;
}
export const InventoryService = serviceKey<InventoryService>('InventoryService');
