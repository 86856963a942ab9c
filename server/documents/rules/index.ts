import { type CollectionName, collections, kindOf } from '../../../src/records/collections';
import type { CollectionRules } from '../AccessRules';
import { matchesShape } from '../matchesShape';
import { contentRules } from './content';
import { eventRules } from './events';
import { gameRules } from './games';
import { groupRules } from './groups';
import { inventoryRules } from './inventory';
import { playerRules } from './players';
import { spotlightRules } from './spotlight';
import { supportRules } from './support';

/** Who may do what with each kind, one topic a file. */
const topics: Readonly<Record<CollectionName, CollectionRules>> = {
  ...playerRules,
  ...gameRules,
  ...groupRules,
  ...inventoryRules,
  ...spotlightRules,
  ...contentRules,
  ...eventRules,
  ...supportRules,
};

/** Checks each write against the table of its kind first, so that the rules see only known fields. */
function withShapeCheck(name: CollectionName): CollectionRules {
  const [{ read, write }, { variants }] = [topics[name], kindOf(name)];
  const fits = ({ before, after }: Parameters<typeof write>[0]) =>
    !after || variants.some((table) => matchesShape(table, before, after));
  return { read, write: (request) => fits(request) && write(request) };
}

/** Access rules of all collections. */
export const rules = Object.fromEntries(
  (Object.keys(collections) as CollectionName[]).map((name) => [name, withShapeCheck(name)]),
) as Readonly<Record<CollectionName, CollectionRules>>;
