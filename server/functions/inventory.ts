import { deleteField } from '../../src/backend/Documents';
import type { StoredOf } from '../../src/records/collections';
import { documentPath } from '../../src/records/documentPath';
import { readPlayerInventory } from '../../src/records/PlayerInventory';
import type { Change } from '../documents/Commits';
import type { FunctionScope, FunctionTopic } from './Functions';

/** Enters the colours that were granted or used up into the list. */
function countColors({ path, after, documents }: Change<StoredOf<'inventory'>> & FunctionScope): void {
  if (!after?.colorChanges) return;
  const colors = readPlayerInventory(after).colors.map((color) => ({ ...color, unit: 'drawing' as const }));
  documents.update(documentPath('inventory', path[1]!), { colors, colorChanges: deleteField() });
}

export const inventory: FunctionTopic = { reactions: [{ on: 'inventory', run: countColors }] };
