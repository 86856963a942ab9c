import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { build, loadEnv } from 'vite';
import { rules as gameRules } from '../../server/documents/rules/index.ts';
import { contractGame } from '../../server/hosted/contractGame.ts';
import { fontPath, readFont } from '../../server/page.ts';
import { readHostedSettings } from '../../src/backend/hosted/hostedSettings.ts';
import { basePath } from '../../src/backend/shared/protocol.ts';
import { collections } from '../../src/records/collections.ts';
import { orStop } from '../run/orStop.ts';
import { accessRules, untranslated } from './accessRules.ts';
import { buildFunctions } from './buildFunctions.ts';
import { databaseIndexes } from './databaseIndexes.ts';
import { hosting } from './hosting.ts';
import { missingServices } from './missingServices.ts';
import { databaseRules, storageRules } from './otherRules.ts';

/**
 * Prepares everything that a hosted project needs to run the game: rules, indexes and functions, and the game itself
 * if the settings name the project. With `contract`: what `npm run contract` needs, for a project that only runs
 * tests.
 */
const isForContract = process.argv.includes('contract');
const mode = 'hosted';
const settings = orStop(() => readHostedSettings(loadEnv(mode, process.cwd())));
const { rules, kinds } = isForContract ? contractGame : { rules: gameRules, kinds: collections };
const hasGame = settings !== undefined && !isForContract;
const folder = 'hosted';
const json = (value: unknown) => `${JSON.stringify(value, null, 2)}\n`;

const missing = untranslated(rules);
if (missing.length > 0) {
  throw new Error(`tools/hosted/translations.ts doesn’t say who may read ${missing.join(', ')}.`);
}
mkdirSync(folder, { recursive: true });
if (hasGame) {
  await build({ mode, logLevel: 'error', build: { outDir: `${folder}/game`, emptyOutDir: true } });
  // Static files need no function. Phones request `alive` often, to check whether they are online.
  const still = `${folder}/game${basePath}`;
  mkdirSync(still);
  writeFileSync(`${still}/alive`, 'yes');
  writeFileSync(`${still}${fontPath}`, readFont());
  // Until the game has registered a worker for messages, the project's package requests this file before each call.
  writeFileSync(`${folder}/game/firebase-messaging-sw.js`, '');
}
const readBuilt = () => readdirSync(`${folder}/game/built`, { withFileTypes: true });
const files = {
  'firebase.json': json({
    firestore: { rules: 'firestore.rules', indexes: 'firestore.indexes.json' },
    database: settings
      ? [{ instance: new URL(settings.database).hostname.split('.')[0], rules: 'database.rules.json' }]
      : { rules: 'database.rules.json' },
    storage: settings ? [{ bucket: settings.bucket, rules: 'storage.rules' }] : { rules: 'storage.rules' },
    functions: [
      {
        source: 'functions',
        predeploy: 'npm ci --no-audit --no-fund --loglevel=error --prefix "$RESOURCE_DIR"',
      },
    ],
    ...(hasGame && { hosting: hosting(readBuilt(), settings.region) }),
  }),
  'firestore.rules': accessRules(rules),
  'firestore.indexes.json': json(databaseIndexes(kinds)),
  'database.rules.json': json(databaseRules),
  'storage.rules': storageRules,
};

for (const [name, text] of Object.entries(files)) writeFileSync(`${folder}/${name}`, text);
await buildFunctions(`${folder}/functions`, settings, isForContract);
console.log(
  `The project’s rules, indexes and functions${hasGame ? ', and the game,' : ''} are in ${folder}/.`,
);
if (hasGame) for (const line of missingServices(settings)) console.warn(line);
if (!settings && !isForContract)
  console.log('Name the project in VITE_HOSTED_PROJECT and its like to have the game there, too.');
console.log(
  `To deploy them: cd ${folder} && npx firebase-tools deploy --project ${settings?.project ?? 'NAME'}\n` +
    'If the tools don’t know you yet: npx firebase-tools login',
);
