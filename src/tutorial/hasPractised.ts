import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';

/** Holds the id of the player who last earned the practice coins on this device. */
const paidKey = '_keyPracticePaidTo';

/** True if this player has finished the practice game and earned its coins. */
export const hasPractised = (playerId: string): boolean =>
  service(PreferenceStore).readPreferenceString(paidKey) === playerId;

export const markPractised = (playerId: string): void =>
  void service(PreferenceStore).setStringPreference(paidKey, playerId);
