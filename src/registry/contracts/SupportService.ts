import type { SupportIncidentType } from '../../records/enumerations';
import { serviceKey } from '../Registry';

/** Sends reports to the game's support team. */
export interface SupportService {
  /** Returns false if the report couldn't be stored. */
  saveSupportIncident(type: SupportIncidentType, data: Readonly<Record<string, string>>): Promise<boolean>;
}
export const SupportService = serviceKey<SupportService>('SupportService');
