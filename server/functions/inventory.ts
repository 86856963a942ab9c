import { deleteField } from '../../src/backend/Documents';
import { documentPath } from '../../src/records/documentPath';
import { readPlayerInventory } from '../../src/records/PlayerInventory';
import type { FunctionTopic, Reacting } from './Functions';

/** Adds gained and used colours to the list of colours. */
function countColors({ path, after, documents }: Reacting<'inventory'>): void {
  if (!after?.colorChanges) return;
  const colors = readPlayerInventory(after).colors.map((color) => ({ ...color, unit: 'drawing' as const }));
  documents.update(documentPath('inventory', path[1]!), { colors, colorChanges: deleteField() });
}

export const inventory: FunctionTopic = { reactions: [{ on: 'inventory', run: countColors }] };
