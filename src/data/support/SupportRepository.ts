import type { Documents } from '../../backend/Documents';
import { Timestamp } from '../../backend/Timestamp';
import type { SupportIncidentType } from '../../records/enumerations';
import type { SupportService } from '../../registry/contracts/SupportService';
import { openCollection } from '../openCollection';
import { succeeds } from '../succeeds';

/** Stores reports and feedback for the support team. The game never reads them. */
export class SupportRepository implements SupportService {
  constructor(
    private readonly documents: Documents,
    private readonly playerId: string,
  ) {}

  saveSupportIncident(
    incidentType: SupportIncidentType,
    data: Readonly<Record<string, string>>,
  ): Promise<boolean> {
    const incident = {
      createdAt: Timestamp.now(),
      createdBy: this.playerId,
      playerId: this.playerId,
      incidentType,
      status: 'open' as const,
      data,
    };
    const filed = openCollection(this.documents, 'support_incidents').add(incident);
    return succeeds(filed, 'The report could not be filed');
  }
}
