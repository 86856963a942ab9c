import { serviceKey } from '../Registry';

/** Lets the signed-in player request their data or delete the account. */
export interface AccountService {
  /** Returns a token that identifies the player to the account pages, or "" if there is none. */
  fetchComplianceToken(): Promise<string>;
  /** True while the player is on one of the account pages. */
  readonly isPageOpen: boolean;
  openDataRequestPage(): Promise<void>;
  openDeleteAccountPage(): Promise<void>;
}
export const AccountService = serviceKey<AccountService>('AccountService');
