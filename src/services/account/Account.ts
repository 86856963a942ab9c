import type { Functions } from '../../backend/Backend';
import { phoneMillis } from '../../backend/clock';
import { PlayerCallables } from '../../data/callables/PlayerCallables';
import { hasSameBans } from '../../records/PlayerRecord';
import type { AccountService } from '../../registry/contracts/AccountService';
import { AppLoadingService } from '../../registry/contracts/AppLoadingService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { hour } from '../../state/durations';
import { inTime } from '../../state/waits';
import { showWebPage } from '../../ui/frame/InAppWebPage';
import { whileWaiting } from '../../ui/loading/showWaiting';

const tokenLifetime = hour;
const tokenTimeout = 10_000;

/** Created for each sign-in, so that a former player's token is never used. */
export class Account implements AccountService {
  private readonly callables: PlayerCallables;
  private token = '';
  private fetchedAt = 0;
  isPageOpen = false;

  constructor(
    functions: Functions,
    private readonly player: OwnPlayer,
  ) {
    this.callables = new PlayerCallables(functions);
  }

  async fetchComplianceToken(): Promise<string> {
    if (this.token !== '' && phoneMillis() - this.fetchedAt < tokenLifetime) return this.token;
    const token = await this.callables.complianceToken();
    if (token !== '') {
      this.token = token;
      this.fetchedAt = phoneMillis();
    }
    return token;
  }

  openDataRequestPage(): Promise<void> {
    return this.openDataPage('copy', 'Personal Data Request');
  }

  openDeleteAccountPage(): Promise<void> {
    return this.openDataPage('del', 'Delete Account');
  }

  /** Fails without a token, since the page would then say that it has expired. */
  private async askForToken(): Promise<string> {
    const asking = () => inTime(tokenTimeout, this.fetchComplianceToken());
    const token = await whileWaiting(asking, 'One moment...');
    if (!token) throw new Error('The page cannot be opened without a token');
    return token;
  }

  /**
   * On this page players request or withdraw the deletion of their account. Loading runs again if the player was
   * suspended or banned meanwhile, or if that has ended.
   */
  private async openDataPage(action: string, title: string): Promise<void> {
    const token = await this.askForToken();
    const before = this.player.currentPlayer;
    this.isPageOpen = true;
    await showWebPage(`${settings.dataHost}/request?${new URLSearchParams({ action, t: token })}`, title);
    this.isPageOpen = false;
    if (!hasSameBans(this.player.currentPlayer, before)) service(AppLoadingService).restartLoading();
  }
}
