import type { CollectionName } from '../../../src/records/collections';
import type { CollectionRules } from '../AccessRules';
import { contentRules } from './content';
import { eventRules } from './events';
import { gameRules } from './games';
import { groupRules } from './groups';
import { inventoryRules } from './inventory';
import { playerRules } from './players';
import { spotlightRules } from './spotlight';
import { supportRules } from './support';

/** Access rules of all collections, one topic a file. */
export const rules: Readonly<Record<CollectionName, CollectionRules>> = {
  ...playerRules,
  ...gameRules,
  ...groupRules,
  ...inventoryRules,
  ...spotlightRules,
  ...contentRules,
  ...eventRules,
  ...supportRules,
};
