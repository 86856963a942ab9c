import {
  asapScheduler,
  BehaviorSubject,
  combineLatest,
  filter,
  firstValueFrom,
  type Observable,
  observeOn,
  take,
  timeout,
} from 'rxjs';
import { arrayUnion, type Documents, increment, type WriteBatch } from '../../backend/Documents';
import { type FieldChanges, replaceWith } from '../../backend/FieldChanges';
import { Timestamp } from '../../backend/Timestamp';
import type { StoredOf } from '../../records/collections';
import { documentPath } from '../../records/documentPath';
import { type EventType, eventTypes } from '../../records/enumerations';
import {
  type EventBestScore,
  type LevelStat,
  newPlayerStats,
  type PlayerStats,
  type StoredPlayerStats,
} from '../../records/PlayerStats';
import { purseOf, type RewardContents } from '../../records/RewardContents';
import { sameRecord } from '../../records/sameRecord';
import { isoText } from '../../records/times';
import type { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import type { InventoryService, WriteAlongside } from '../../registry/contracts/InventoryService';
import type {
  GameAction,
  LevelProgress,
  LevelProgressionService,
  ProgressResult,
} from '../../registry/contracts/LevelProgressionService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { Disposer } from '../../state/Disposer';
import { tryUntilDone } from '../../state/tryUntilDone';
import type { ReadDataFile } from '../readDataFile';
import { actionXp, LevelRewardTable } from './LevelRewardTable';

/** Milliseconds after a refused level in which the news of another phone may follow. */
const newsTimeout = 5000;

export interface LiveProgressionOptions {
  readonly documents: Documents;
  readonly player: Pick<
    OwnPlayer,
    'playerId' | 'currentPlayer' | 'currentPlayers' | 'privateUser' | 'privateUsers'
  >;
  readonly inventory: InventoryService;
  readonly analytics: Pick<AppAnalytics, 'reportLevelUp'>;
  readonly readFile: ReadDataFile;
  /** Called when the backend has refused a level that the player had already seen completed. It is undone by then. */
  readonly onLevelRefused: () => void;
}

interface LevelState {
  readonly level: number;
  readonly stats: PlayerStats;
}

type PrivateChanges = FieldChanges<StoredOf<'private_user'>>;

/** Includes the lists even if nothing is added to them, so that the first gain creates a complete record. */
export const gainOf = (xp: number, changes: FieldChanges<StoredPlayerStats> = {}): PrivateChanges => ({
  featureData: {
    playerProgress: { xp: increment(xp), badges: arrayUnion(), titles: arrayUnion(), ...changes },
  },
});

export class LiveProgression implements LevelProgressionService {
  private readonly resources = new Disposer();
  private levelState: LevelState = { level: 0, stats: newPlayerStats };
  private isKnown = false;
  private isTableRead = false;
  private readonly tableRead: Promise<void>;
  private table = new LevelRewardTable();

  private readonly shown = new BehaviorSubject<LevelProgress | undefined>(undefined);
  readonly progress: Observable<LevelProgress> = this.shown.pipe(
    filter((progress) => progress !== undefined),
  );

  constructor(private readonly options: LiveProgressionOptions) {
    const { player } = options;
    this.tableRead = this.loadLevels();
    this.resources.add(
      combineLatest([player.currentPlayers, player.privateUsers]).subscribe(() => this.takeStored()),
    );
    // The last run may have ended between the gain that filled a level and the write that completes it. All
    // listeners get the filled level first. Otherwise some would get it after the new one.
    this.resources.add(
      this.progress.pipe(take(1), observeOn(asapScheduler)).subscribe(() => this.completeFilledLevel()),
    );
  }

  close(): void {
    this.resources.dispose();
    this.shown.complete();
  }

  get stats(): PlayerStats {
    return this.levelState.stats;
  }

  get currentXp(): number {
    return this.stats.xp;
  }

  get levels() {
    return this.table.levels;
  }

  levelXpThreshold(level: number): number {
    return this.table.threshold(level);
  }

  levelFraction(level: number, xp: number): number {
    return this.table.fraction(level, xp);
  }

  get currentProgress(): LevelProgress | undefined {
    return this.shown.value;
  }

  levelRewardAt(level: number) {
    return this.table.reward(level);
  }

  addActionXp(action: GameAction): ProgressResult | undefined {
    const gained = actionXp[action];
    const result = this.preview(gained);
    if (!result) return undefined;
    if (!result.leveledUp) {
      void this.storeXp(gained);
      return result;
    }
    // A separate write, so that the experience counts even if another phone of the player has completed this level
    // first.
    void this.save(gainOf(gained));
    this.completeLevel(result);
    return result;
  }

  addActionXpIn(batch: WriteBatch, action: GameAction): ProgressResult | undefined {
    const gained = actionXp[action];
    const result = this.preview(gained);
    if (result) batch.update(documentPath('private_user', this.options.player.playerId), gainOf(gained));
    return result;
  }

  completeLevel({ leveledUp, level, xp, gained }: ProgressResult): void {
    // Another phone may have completed this level first.
    if (leveledUp && level === this.levelState.level)
      void this.payLevel(xp + gained, this.levelXpThreshold(level));
  }

  async grantRewards(
    rewards: readonly RewardContents[],
    source: string,
    alongside: WriteAlongside,
  ): Promise<boolean> {
    const { player, inventory } = this.options;
    const xp = rewards.reduce((sum, reward) => sum + reward.xp, 0);
    const isStored = await inventory.grantReward(purseOf(rewards), source, (batch) => {
      alongside(batch);
      if (xp > 0) batch.update(documentPath('private_user', player.playerId), gainOf(xp));
    });
    if (isStored && !this.resources.disposed) this.completeFilledLevel();
    return isStored;
  }

  async handleLevelUp(newXp: number): Promise<boolean> {
    await this.tableRead;
    return !this.resources.disposed && this.payLevel(this.currentXp, this.currentXp - newXp);
  }

  bestScore(event: EventType): EventBestScore {
    return this.stats.eventsBestScore?.[event] ?? { score: 0, version: 0 };
  }

  saveEventScoreIn(batch: WriteBatch, event: EventType, score: number): void {
    const best = this.bestScore(event);
    if (score < best.score) return;
    const next = replaceWith({ score, version: best.version + 1 });
    const path = documentPath('private_user', this.options.player.playerId);
    batch.update(path, gainOf(0, { eventsBestScore: { [eventTypes[event]]: next } }));
  }

  private preview(gained: number): ProgressResult | undefined {
    const { level, stats } = this.levelState;
    if (level <= 0) return undefined;
    const leveledUp = this.table.completes(level, stats.xp + gained);
    return {
      leveledUp,
      coins: this.options.inventory.inventory.coins,
      level,
      nextLevel: leveledUp ? level + 1 : level,
      xp: stats.xp,
      gained,
      reward: leveledUp ? this.levelRewardAt(level) : undefined,
    };
  }

  private async storeXp(gained: number): Promise<void> {
    this.stand({ ...this.stats, xp: this.currentXp + gained });
    await this.save(gainOf(gained));
  }

  /**
   * Completes a level and subtracts its price from the experience. Level, record and reward are stored in one write,
   * so that a level is never completed partly or twice.
   */
  private async payLevel(xp: number, price: number): Promise<boolean> {
    const { player, inventory, analytics } = this.options;
    const { level, stats } = this.levelState;
    const reward = this.levelRewardAt(level);
    const { drawings = 0, guessing: guesses = 0 } = player.currentPlayer.user.stats ?? {};
    const stat: LevelStat = { completedAt: Timestamp.now(), drawings, guesses };
    const { badge, title } = reward;
    const [badges, titles] = [badge ? [badge] : [], title ? [title] : []];

    const stored = inventory.grantReward(purseOf([reward]), 'levelup', (batch) =>
      batch.update(documentPath('users', player.playerId), { level: increment(1), title, badge }).update(
        documentPath('private_user', player.playerId),
        gainOf(reward.xp - price, {
          badges: arrayUnion(...badges),
          titles: arrayUnion(...titles),
          levelStats: { [level]: replaceWith({ ...stat, completedAt: isoText(stat.completedAt) }) },
        }),
      ),
    );
    this.stand(
      {
        ...stats,
        xp: xp - price + reward.xp,
        badges: [...stats.badges, ...badges],
        titles: [...stats.titles, ...titles],
        levelStats: { ...stats.levelStats, [level]: stat },
      },
      level + 1,
    );
    analytics.reportLevelUp(level, level + 1);
    if (await stored) return true;
    this.takeStored();
    const further = this.progress.pipe(
      filter((progress) => progress.level > level),
      timeout(newsTimeout),
    );
    const isFurther = await firstValueFrom(further).catch(() => undefined);
    if (this.resources.disposed) return false;
    // Another phone has completed this level first, and together the experience may be enough for the next one.
    if (isFurther) this.completeFilledLevel();
    else this.options.onLevelRefused();
    return false;
  }

  private completeFilledLevel(): void {
    const { levelState, currentXp } = this;
    if (levelState.level <= 0 || !this.table.completes(levelState.level, currentXp)) return;
    void this.payLevel(currentXp, this.levelXpThreshold(levelState.level));
  }

  private async save(changes: PrivateChanges): Promise<void> {
    const { documents, player } = this.options;
    try {
      await documents.update(documentPath('private_user', player.playerId), changes);
    } catch (error) {
      console.error('The progress was not stored', error);
      if (!this.resources.disposed) this.takeStored();
    }
  }

  private takeStored(): void {
    const { currentPlayer, privateUser } = this.options.player;
    this.stand(privateUser.featureData?.playerProgress ?? newPlayerStats, currentPlayer.user.level ?? 0);
  }

  private stand(stats: PlayerStats, level = this.levelState.level): void {
    const next = { level, stats };
    if (this.isKnown && sameRecord(next, this.levelState)) return;
    this.isKnown = true;
    this.levelState = next;
    this.show();
  }

  private show(): void {
    if (!this.isKnown || !this.isTableRead || this.resources.disposed) return;
    const { level, stats } = this.levelState;
    this.shown.next({ level, xp: stats.xp, fraction: this.levelFraction(level, stats.xp) });
  }

  private async loadLevels(): Promise<void> {
    const load = async () => {
      this.table = LevelRewardTable.fromJson(await this.options.readFile('progression_config'));
    };
    await tryUntilDone(load, () => !this.resources.disposed);
    this.isTableRead = true;
    this.show();
  }
}
