import { type CollectionName, collections, kindOf } from '../../../src/records/collections';
import type { CollectionRules } from '../AccessRules';
import { fitsForm } from '../fitsForm';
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

/** Before a rule thinks about a write, the write has to keep to the kind's table. */
function withForms(name: CollectionName): CollectionRules {
  const [{ read, write }, { forms }] = [topics[name], kindOf(name)];
  if (!forms) return topics[name];
  const fits = ({ before, after }: Parameters<typeof write>[0]) =>
    !after || forms.some((form) => fitsForm(form, before, after));
  return { read, write: (request) => fits(request) && write(request) };
}

/** Access rules of all collections. */
export const rules = Object.fromEntries(
  (Object.keys(collections) as CollectionName[]).map((name) => [name, withForms(name)]),
) as Readonly<Record<CollectionName, CollectionRules>>;
