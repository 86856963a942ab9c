import { filter, firstValueFrom, type Observable, ReplaySubject } from 'rxjs';
import type { Documents, WriteBatch } from '../../backend/Documents';
import { type Boost, boostNames, boosts } from '../../records/boosts';
import type { PlayerInventoryResult } from '../../records/enumerations';
import {
  changedInventory,
  emptyPlayerInventory,
  type InventoryChange,
  type OwnedColor,
  type PlayerInventory,
  unlimitedCount,
} from '../../records/PlayerInventory';
import { noPowerups, type PowerupCounts } from '../../records/PowerupCounts';
import { sameRecord } from '../../records/sameRecord';
import { TrackingEvent } from '../../records/tracking';
import type { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import type { InventoryService, WriteAlongside } from '../../registry/contracts/InventoryService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { Disposer } from '../../state/Disposer';
import { type Collection, openCollection } from '../openCollection';
import { inventoryFieldChanges } from './inventoryChange';

/** False for mere payments: what they were for lies outside the inventory, and the player keeps it. */
const isGain = ({ coins = 0, powerups = noPowerups, colors = [] }: InventoryChange) =>
  coins > 0 || boostNames.some((boost) => powerups[boost] > 0) || colors.some(({ count }) => count > 0);

/** Most coins from a single action of the game, and limits of any single change. */
const maxEarned = 100;
const maxCoins = 5000;
const maxPowerups = 100;

export interface LiveInventoryOptions {
  readonly player: Pick<OwnPlayer, 'playerId' | 'currentPlayers'>;
  readonly documents: Documents;
  readonly analytics: Pick<AppAnalytics, 'logEvent'>;
  /** Returns what a new player starts with. */
  readonly defaultInventory: () => Promise<PlayerInventory>;
  /**
   * Called when something that the player had already got was taken back, because the backend has refused it. `source`
   * names the reward, if it was one.
   */
  readonly onRefused: (source?: string) => void;
}

export class LiveInventory implements InventoryService {
  private readonly resources = new Disposer();
  private readonly documents: Collection<'inventory'>;
  private readonly published = new ReplaySubject<PlayerInventory>(1);
  private held = emptyPlayerInventory;
  /** The document's latest state, including this phone's pending changes. */
  private stored = emptyPlayerInventory;

  readonly states: Observable<PlayerInventory> = this.published.pipe(filter(() => !this.resources.disposed));

  constructor(private readonly options: LiveInventoryOptions) {
    const { documents, player } = options;
    this.documents = openCollection(documents, 'inventory');
    this.resources.add(
      this.documents.watch(
        player.playerId,
        (inventory) => {
          if (inventory) this.take(inventory);
          else if (!this.isLoaded) void this.createMissing();
        },
        (error) => console.error('The inventory cannot be read', error),
      ),
    );
  }

  get inventory(): PlayerInventory {
    return this.held;
  }

  close(): void {
    this.resources.dispose();
    this.published.complete();
  }

  earnCoins(amount: number, source: string): PlayerInventoryResult {
    if (amount < 0) return 'incorrectInput';
    if (amount > maxEarned) return 'transactionNotALlowed';
    this.logCoinTransaction('earn', source, amount);
    return this.change({ coins: amount });
  }

  spendCoins(amount: number, source: string): PlayerInventoryResult {
    if (amount < 0) return 'incorrectInput';
    if (this.held.coins < amount) return 'insufficientBalance';
    this.logCoinTransaction('spend', source, -amount);
    return this.change({ coins: -amount });
  }

  spendBoost(boost: Boost): PlayerInventoryResult {
    if (this.held.powerups[boost] < 1) return 'insufficientBalance';
    return this.applyPowerupDelta({ ...noPowerups, [boost]: -1 });
  }

  applyPowerupDelta(powerups: PowerupCounts): PlayerInventoryResult {
    return this.change({ powerups });
  }

  consumeDrawingColors(colors: Iterable<number>): PlayerInventoryResult {
    const used = new Set(colors);
    if (used.size === 0) return 'incorrectInput';
    const counted = this.held.colors.filter(
      ({ color, count }) => used.has(color) && count !== unlimitedCount && count > 0,
    );
    return this.change({ colors: counted.map(({ color }) => ({ color, count: -1 })) });
  }

  applyInventoryChange(
    coins: number,
    colors?: readonly OwnedColor[],
    powerups?: PowerupCounts,
    alongside?: WriteAlongside,
  ): PlayerInventoryResult {
    if (!this.isLoaded) return 'notReady';
    if (coins > maxCoins || this.held.coins + coins < 0) return 'transactionNotALlowed';
    const owned = this.held.powerups;
    for (const boost of boostNames) {
      const change = powerups?.[boost] ?? 0;
      if (change > maxPowerups || (change < 0 && owned[boost] + change < 0)) return 'transactionNotALlowed';
    }
    return this.change({ coins, colors, powerups }, alongside);
  }

  spendCoinsIn(batch: WriteBatch, amount: number): void {
    const changes = inventoryFieldChanges({ coins: -amount });
    if (changes) batch.update(this.documents.document(this.options.player.playerId), changes);
  }

  earnCoinsIn(batch: WriteBatch, amount: number): boolean {
    if (!this.isLoaded || amount < 0 || amount > maxEarned) return false;
    this.spendCoinsIn(batch, -amount);
    return true;
  }

  grantReward(gain: InventoryChange, source: string, alongside?: WriteAlongside): Promise<boolean> {
    if (gain.coins) this.logCoinTransaction('earn', source, gain.coins);
    return this.send(gain, alongside, source);
  }

  logCoinTransaction(type: 'earn' | 'spend', source: string, delta: number): void {
    this.options.analytics.logEvent(TrackingEvent.transaction, { unit: 'coins', type, source, delta }, true);
  }

  private get isLoaded(): boolean {
    return this.held !== emptyPlayerInventory;
  }

  private change(change: InventoryChange, alongside?: WriteAlongside): PlayerInventoryResult {
    if (!this.isLoaded) return 'notReady';
    void this.send(change, alongside);
    return 'success';
  }

  /** Shows the change at once. Resolves to true when it is stored, or to false if the backend refused it. */
  private async send(change: InventoryChange, alongside?: WriteAlongside, source?: string): Promise<boolean> {
    const { documents, player } = this.options;
    const changes = inventoryFieldChanges(change);
    const batch = documents.batch();
    if (changes) batch.update(this.documents.document(player.playerId), changes);
    alongside?.(batch);
    if (!changes && !alongside) return true;
    try {
      const sent = batch.commit();
      if (this.isLoaded) this.publish(changedInventory(this.held, change));
      await sent;
      return true;
    } catch (error) {
      console.error('A change of the inventory was refused', error);
      if (!this.resources.disposed) {
        if (this.isLoaded) this.publish(this.stored);
        if (alongside || isGain(change)) this.options.onRefused(source);
      }
      return false;
    }
  }

  private take(inventory: PlayerInventory): void {
    this.stored = inventory;
    if (!this.isLoaded) this.logInventory(inventory);
    this.publish(inventory);
  }

  private publish(inventory: PlayerInventory): void {
    if (sameRecord(inventory, this.held)) return;
    this.held = inventory;
    this.published.next(inventory);
  }

  /**
   * New players get their inventory together with their record. It is missing if an earlier version of the game was
   * closed in between.
   */
  private async createMissing(): Promise<void> {
    const { player, defaultInventory } = this.options;
    await firstValueFrom(player.currentPlayers, { defaultValue: undefined });
    if (this.isLoaded || this.resources.disposed) return;
    try {
      await this.documents.createIfMissing(player.playerId, await defaultInventory());
    } catch (error) {
      console.error('The missing inventory could not be created', error);
    }
  }

  private logInventory({ coins, powerups, colors }: PlayerInventory): void {
    const counts = boostNames.map((boost) => [boosts[boost].tracking.owned, powerups[boost]]);
    const names = colors.map(({ color }) => `Color(0x${color.toString(16).padStart(8, '0')})`);
    const properties = { coins, ...Object.fromEntries(counts), colors: names };
    this.options.analytics.logEvent(TrackingEvent.playerinventory, properties, true, true);
  }
}
