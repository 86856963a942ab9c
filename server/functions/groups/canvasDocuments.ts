import type { FieldChange } from '../../../src/backend/Documents';
import { documentPath } from '../../../src/records/documentPath';
import { type GroupSlot, groupSlotShape } from '../../../src/records/groups/GroupSlot';
import type { OpenCommit } from '../../documents/Commits';

export function slotAt(documents: OpenCommit, groupId: string, slotId: string): GroupSlot | undefined {
  const data = documents.get(documentPath('groups/slots', groupId, slotId));
  return data && groupSlotShape.read(data);
}

export function changeSlot(documents: OpenCommit, slot: GroupSlot, changes: readonly FieldChange[]): void {
  documents.update(documentPath('groups/slots', slot.groupId, slot.id), changes);
}

/** Nobody's member document is taken for granted: players leave while their drawings are up. */
export function changeMember(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  changes: readonly FieldChange[],
): void {
  const path = documentPath('groups/members', groupId, playerId);
  if (documents.get(path)) documents.update(path, changes);
}
