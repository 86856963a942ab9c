import type { FieldChanges } from '../../../src/backend/FieldChanges';
import { inUse, newCanvas } from '../../../src/data/groups/canvasRules';
import type { StoredOf } from '../../../src/records/collections';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { type GroupSlot, groupSlotShape } from '../../../src/records/groups/GroupSlot';
import type { OpenCommit } from '../../documents/Commits';

export function slotAt(documents: OpenCommit, groupId: string, slotId: string): GroupSlot | undefined {
  const data = documents.get(documentPath('groups/slots', groupId, slotId));
  return data && groupSlotShape.read(data);
}

/** Returns the group's canvases without those that are used up, which add up over the years. */
export const slotsInUse = (documents: OpenCommit, groupId: string): GroupSlot[] =>
  documents
    .query({ collection: collectionPath('groups/slots', groupId), where: inUse })
    .map(({ data }) => groupSlotShape.read(data));

export function changeSlot(
  documents: OpenCommit,
  slot: GroupSlot,
  changes: FieldChanges<StoredOf<'groups/slots'>>,
): void {
  documents.update(documentPath('groups/slots', slot.groupId, slot.id), changes);
}

/** Changes a member's document, if there still is one: players may leave while their drawings are up. */
export function changeMember(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  changes: FieldChanges<StoredOf<'groups/members'>>,
): void {
  const path = documentPath('groups/members', groupId, playerId);
  if (documents.get(path)) documents.update(path, changes);
}

/** Adds the canvases that a group has won with a quest. */
export function hangWonCanvases(
  documents: OpenCommit,
  groupId: string,
  count: number,
  maxDrawings: number,
): void {
  for (let hung = 0; hung < count; hung++) {
    const canvas = newCanvas(groupId, { maxDrawings, type: 'canvasReward' });
    documents.set(documentPath('groups/slots', groupId, canvas.id), groupSlotShape.write(canvas));
  }
}
