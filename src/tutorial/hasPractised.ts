import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';

/** The player whose practice word was paid last on this device. */
const paidKey = '_keyPracticePaidTo';

/** Whether this player has guessed the practice word, and got its coins. */
export const hasPractised = (playerId: string): boolean =>
  service(PreferenceStore).readPreferenceString(paidKey) === playerId;

export const markPractised = (playerId: string): void =>
  void service(PreferenceStore).setStringPreference(paidKey, playerId);
