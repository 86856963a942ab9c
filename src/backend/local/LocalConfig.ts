import { Subject } from 'rxjs';
import type { Config } from '../Backend';
import type { ServerConnection } from '../connection/ServerConnection';

type Values = Readonly<Record<string, string>>;

export class LocalConfig implements Config {
  readonly updates = new Subject<readonly string[]>();
  private defaults: Values = {};
  private fetched: Values | undefined;
  private active: Values = {};
  private fetchedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly connection: ServerConnection) {}

  setDefaults(values: Readonly<Record<string, string | number | boolean>>): void {
    this.defaults = Object.fromEntries(Object.entries(values).map(([key, value]) => [key, String(value)]));
  }

  async fetch({ timeout = 20_000, minimumInterval = 0 } = {}): Promise<void> {
    if (performance.now() - this.fetchedAt < minimumInterval) return;
    this.fetched = (await this.connection.request('config', {}, { timeout })) as Values;
    this.fetchedAt = performance.now();
  }

  async activate(): Promise<boolean> {
    if (!this.fetched) return false;
    const changed = JSON.stringify(this.fetched) !== JSON.stringify(this.active);
    this.active = this.fetched;
    this.fetched = undefined;
    return changed;
  }

  keys(): string[] {
    return Object.keys({ ...this.defaults, ...this.active });
  }

  getText(key: string): string {
    return this.active[key] ?? this.defaults[key] ?? '';
  }

  /** Reconnected: looks for changes that the server couldn't send during the outage. */
  async catchUp(): Promise<void> {
    if (this.fetchedAt === Number.NEGATIVE_INFINITY) return;
    const before = this.fetched ?? this.active;
    const now = (await this.connection.request('config', {})) as Values;
    const changed = Object.keys({ ...before, ...now }).filter((key) => before[key] !== now[key]);
    if (changed.length > 0) this.take(changed);
  }

  take(keys: readonly string[]): void {
    // The loaded values are outdated, so the minimum interval doesn't apply.
    this.fetchedAt = Number.NEGATIVE_INFINITY;
    this.updates.next(keys);
  }
}
