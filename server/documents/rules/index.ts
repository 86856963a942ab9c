import { type CollectionName, collections, kindOf } from '../../../src/records/collections';
import type { CollectionRules } from '../AccessRules';
import { correctTimes } from '../correctTimes';
import { matchesShape } from '../matchesShape';
import { contentRules } from './content';
import { eventRules } from './events';
import { gameRules } from './games';
import { groupRules } from './groups';
import { inventoryRules } from './inventory';
import { playerRules } from './players';
import { spotlightRules } from './spotlight';
import { supportRules } from './support';

/** Access rules of all kinds of documents. Each topic has a file of its own. */
export const topics: Readonly<Record<CollectionName, CollectionRules>> = {
  ...playerRules,
  ...gameRules,
  ...groupRules,
  ...inventoryRules,
  ...spotlightRules,
  ...contentRules,
  ...eventRules,
  ...supportRules,
};

/** The game only creates such ids. They also become part of addresses and file names. */
const newId = /^[\w-]{1,100}$/;

/**
 * Checks first whether a write matches the fields of its kind, so that the rules only get known fields and possible
 * times.
 */
function withShapeCheck(name: CollectionName): CollectionRules {
  const [{ read, write }, { variants }] = [topics[name], kindOf(name)];
  const fits = ({ id, before, after }: Parameters<typeof write>[0]) =>
    !after || ((before || newId.test(id)) && variants.some((table) => matchesShape(table, before, after)));
  return {
    read,
    write: (request) => fits(request) && write(request),
    correct: (before, after, now) =>
      variants.reduce((corrected, table) => correctTimes(table, before, corrected, now), after),
  };
}

/** Access rules of all collections. */
export const rules = Object.fromEntries(
  (Object.keys(collections) as CollectionName[]).map((name) => [name, withShapeCheck(name)]),
) as Readonly<Record<CollectionName, CollectionRules>>;
