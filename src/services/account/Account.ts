import type { Functions } from '../../backend/Backend';
import { phoneMillis } from '../../backend/clock';
import { PlayerCallables } from '../../data/callables/PlayerCallables';
import { isSuspended } from '../../records/PlayerRecord';
import type { AccountService } from '../../registry/contracts/AccountService';
import { AppLoadingService } from '../../registry/contracts/AppLoadingService';
import type { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { settings } from '../../settings';
import { showWebPage } from '../../ui/frame/InAppWebPage';

const tokenLifetime = 3_600_000;

/** Lives as long as the sign-in, so nobody opens these pages with a former player's token. */
export class Account implements AccountService {
  private readonly callables: PlayerCallables;
  private token = '';
  private fetchedAt = 0;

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

  /** A deletion that was asked for or withdrawn there changes where the player may go. */
  private async openDataPage(action: string, title: string): Promise<void> {
    const token = await this.fetchComplianceToken();
    const wasSuspended = isSuspended(this.player.currentPlayer);
    await showWebPage(`${settings.dataHost}/request?${new URLSearchParams({ action, t: token })}`, title);
    if (isSuspended(this.player.currentPlayer) !== wasSuspended) service(AppLoadingService).restartLoading();
  }
}
