import { supportIncidentStatuses, supportIncidentTypes } from './enumerations';
import { isoTime, mapOf, maxLength, oneOf, shape, text } from './shape';

/** A report or feedback to the game's support team. */
export const supportIncidentShape = shape({
  createdAt: isoTime,
  createdBy: text,
  playerId: text,
  incidentType: oneOf(supportIncidentTypes),
  status: oneOf(supportIncidentStatuses),
  data: mapOf(maxLength(20_000, text)),
});
