import type { CollectionRules } from '../documents/AccessRules';

const open: CollectionRules = { read: () => true, write: () => true };

/** The contract tests of all backends run with these test documents, in a project that has no other use. */
export const contractGame = {
  rules: { things: open, 'things/parts': open },
  kinds: { 'things/parts': { indexes: [['size'], ['tags']], compositeIndexes: ['-size tags'] } },
  topics: [],
};
