import type { CollectionRules } from '../documents/AccessRules';

const open: CollectionRules = { read: () => true, write: () => true };

/** What every backend must do is tried with documents of no value, in a project that is there for tests alone. */
export const contractGame = {
  rules: { things: open, 'things/parts': open },
  kinds: { 'things/parts': { compositeIndexes: ['-size tags'] } },
  topics: [],
};
