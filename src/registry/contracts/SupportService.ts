import type { SupportIncidentType } from '../../records/enumerations';
import { serviceKey } from '../Registry';

/** The way to the people behind the game. */
export interface SupportService {
  /** False when it could not be filed. */
  saveSupportIncident(type: SupportIncidentType, data: Readonly<Record<string, string>>): Promise<boolean>;
}
export const SupportService = serviceKey<SupportService>('SupportService');
