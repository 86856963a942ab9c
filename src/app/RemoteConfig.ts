import { filter, map, merge, type Observable, ReplaySubject } from 'rxjs';
import type { Config } from '../backend/Backend';
import type { ConfigUpdateType, RemoteConfigService } from '../registry/contracts/RemoteConfigService';
import { Disposer } from '../state/Disposer';

const fetchTimeout = 20_000;
const minimumFetchInterval = 300_000;

const defaults = {
  min_app_version: '0.0.1',
  interstitial_ad_config: '{"interstitial_initial_limit": 120, "interstitial_limit": {"drawSend": 180}}',
  banner_ad_config: '{"enabled" : false,"screens": {"drawing":false}}',
  scrawlix_events: '{}',
  inspiration_enable: false,
};

export class RemoteConfig implements RemoteConfigService {
  private readonly resources = new Disposer();
  private readonly ready: Promise<void>;
  private isLoaded = false;
  readonly configUpdates = new ReplaySubject<ConfigUpdateType>(1);
  cachedFtueSkipEnabled: boolean | undefined;
  cachedInspirationEnabled: boolean | undefined;

  /** `connected` emits at once, and whenever the backend is reached or lost. */
  constructor(
    private readonly config: Config,
    connected: Observable<boolean>,
  ) {
    config.setDefaults(defaults);
    this.ready = this.load(minimumFetchInterval);
    void this.ready.then(() => {
      this.announce(config.keys());
      // Once for each connection, not all the time: some players' blockers keep this service away for good.
      const missed = connected.pipe(
        filter((isConnected) => isConnected && !this.isLoaded),
        map(() => config.keys()),
      );
      this.resources.add(
        merge(config.updates, missed).subscribe(async (keys) => {
          await this.load(0);
          this.announce(keys);
        }),
      );
    });
    void this.ftueSkipEnabled();
    void this.inspirationEnabled();
  }

  async getRemoteString(key: string): Promise<string> {
    await this.ready;
    return this.config.getText(key);
  }

  async getRemoteBool(key: string): Promise<boolean> {
    return ['true', '1'].includes((await this.getRemoteString(key)).toLowerCase());
  }

  minAppVersion(): Promise<string> {
    return this.getRemoteString('min_app_version');
  }

  async ftueSkipEnabled(): Promise<boolean> {
    this.cachedFtueSkipEnabled ??= await this.getRemoteBool('ftue_skip_enabled');
    return this.cachedFtueSkipEnabled;
  }

  async inspirationEnabled({ refresh = false } = {}): Promise<boolean> {
    if (refresh || this.cachedInspirationEnabled === undefined) {
      this.cachedInspirationEnabled = await this.getRemoteBool('inspiration_enable');
    }
    return this.cachedInspirationEnabled;
  }

  close(): void {
    this.resources.dispose();
  }

  /** Never rejects: if the request fails, the last values or the defaults are used until the next connection. */
  private async load(minimumInterval: number): Promise<void> {
    this.isLoaded = false;
    try {
      await this.config.fetch({ timeout: fetchTimeout, minimumInterval });
      await this.config.activate();
      this.isLoaded = true;
    } catch (error) {
      console.warn('The remote configuration could not be fetched', error);
    }
  }

  private announce(keys: readonly string[]): void {
    if (!keys.includes('scrawlix_events')) return;
    this.configUpdates.next('event');
    void this.inspirationEnabled({ refresh: true });
  }
}
