import { mkdirSync, writeFileSync } from 'node:fs';
import type { RuleTable } from '../../server/documents/AccessRules.ts';
import type { StoredKinds } from '../../server/documents/DocumentStore.ts';
import { rules as gameRules } from '../../server/documents/rules/index.ts';
import { collections } from '../../src/records/collections.ts';
import { accessRules, open, refusedWrites } from './accessRules.ts';
import { compositeIndexes } from './compositeIndexes.ts';
import { databaseRules, storageRules } from './otherRules.ts';

/**
 * Writes what a hosted project has to know of the game, as files that its command-line tool deploys. With `contract`:
 * what `npm run contract` needs, for a project that is there for tests alone.
 */
const isForContract = process.argv.includes('contract');
const rules: RuleTable = isForContract ? { things: open, 'things/parts': open } : gameRules;
const kinds: StoredKinds = isForContract ? { 'things/parts': { together: ['-size tags'] } } : collections;
const folder = 'hosted';
const json = (value: unknown) => `${JSON.stringify(value, null, 2)}\n`;
const files = {
  'firebase.json': json({
    firestore: { rules: 'firestore.rules', indexes: 'firestore.indexes.json' },
    database: { rules: 'database.rules.json' },
    storage: { rules: 'storage.rules' },
  }),
  'firestore.rules': accessRules(rules),
  'firestore.indexes.json': json(compositeIndexes(kinds)),
  'database.rules.json': json(databaseRules),
  'storage.rules': storageRules,
};

mkdirSync(folder, { recursive: true });
for (const [name, text] of Object.entries(files)) writeFileSync(`${folder}/${name}`, text);
console.log(`${Object.keys(files).length} files for the hosted project are in ${folder}/.`);
const refused = refusedWrites(rules);
if (refused.length > 0) {
  console.log(
    'These rules can’t be said in its language. Players may not do this there, until functions of its own do:',
  );
}
for (const [name, actions] of refused) console.log(`  ${name}: ${actions.join(', ')}`);
