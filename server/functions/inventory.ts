import { deleteField } from '../../src/backend/Documents';
import { colorChangesField, ownedColorsToJson, readPlayerInventory } from '../../src/records/PlayerInventory';
import type { Change } from '../documents/Commits';
import type { FunctionScope, FunctionTopic } from './Functions';

/** Enters the colours that were granted or used up into the list. */
function countColors({ path, after, documents }: Change & FunctionScope): void {
  if (!after?.[colorChangesField]) return;
  documents.update(path, [
    [['colors'], ownedColorsToJson(readPlayerInventory(after).colors)],
    [[colorChangesField], deleteField()],
  ]);
}

export const inventory: FunctionTopic = { reactions: [{ on: 'inventory', run: countColors }] };
