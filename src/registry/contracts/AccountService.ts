import { serviceKey } from '../Registry';

/** The signed-in player's rights over the account. */
export interface AccountService {
  /** Proves the player to the account pages; "" when there is none to be had. */
  fetchComplianceToken(): Promise<string>;
  openDataRequestPage(): Promise<void>;
  openDeleteAccountPage(): Promise<void>;
}
export const AccountService = serviceKey<AccountService>('AccountService');
