import type { Observable } from 'rxjs';
import type { WriteBatch } from '../../backend/Documents';
import type { Boost } from '../../records/boosts';
import type { PlayerInventoryResult } from '../../records/enumerations';
import type { InventoryChange, OwnedColor, PlayerInventory } from '../../records/PlayerInventory';
import type { PowerupCounts } from '../../records/PowerupCounts';
import { serviceKey } from '../Registry';

/** Adds writes to the one that changes the inventory. All of them succeed, or none. */
export type WriteAlongside = (batch: WriteBatch) => void;

/**
 * The player's coins, boosts and colours, which only this service changes. Every change counts at once and is sent in
 * the background, even after being offline. Deliver purchases only on 'success'. If the backend refuses a change
 * later, it is undone here, and the player is told about what was taken back. What you have delivered for coins or
 * boosts stays: the player has spent them on another phone.
 */
export interface InventoryService {
  /** `emptyPlayerInventory`, with -1 for every count, until the inventory is loaded. */
  readonly inventory: PlayerInventory;
  /** Emits the current inventory as soon as it is loaded, then every change. */
  readonly states: Observable<PlayerInventory>;

  /** Adds 0 to 100 coins that were earned by playing. For rewards, use `grantReward`. */
  earnCoins(amount: number, source: string): PlayerInventoryResult;
  spendCoins(amount: number, source: string): PlayerInventoryResult;
  spendBoost(boost: Boost): PlayerInventoryResult;
  applyPowerupDelta(change: PowerupCounts): PlayerInventoryResult;
  /** Called when a drawing was sent. Uses up one drawing of each of its colours. */
  consumeDrawingColors(colors: Iterable<number>): PlayerInventoryResult;

  /** Changes coins, colours and boosts in one step. */
  applyInventoryChange(
    coinDelta: number,
    colors?: readonly OwnedColor[],
    powerups?: PowerupCounts,
    alongside?: WriteAlongside,
  ): PlayerInventoryResult;

  /**
   * Takes coins as part of another write, for purchases that exist only once they are stored: both succeed or
   * neither. The balance changes afterwards. The backend refuses the write if there are too few coins.
   */
  spendCoinsIn(batch: WriteBatch, amount: number): void;
  /**
   * Adds the coins for a turn as part of the write that stores it, so that they are neither lost nor paid twice.
   * Returns false if the inventory isn't loaded yet. Log the gain when the write is stored.
   */
  earnCoinsIn(batch: WriteBatch, amount: number): boolean;

  /**
   * Adds a reward of any size to the inventory. Write the mark that it was collected in `alongside`, so that it can't
   * be collected twice. Resolves when both are stored, or with false if the backend refused them and the change was
   * undone.
   */
  grantReward(gain: InventoryChange, source: string, alongside?: WriteAlongside): Promise<boolean>;

  logCoinTransaction(type: 'earn' | 'spend', source: string, delta: number): void;
}
export const InventoryService = serviceKey<InventoryService>('InventoryService');
