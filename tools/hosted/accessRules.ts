import type { CollectionRules, RuleTable } from '../../server/documents/AccessRules.ts';
import { belowOwn, closed, ownOnly, published } from '../../server/documents/rules/common.ts';
import { contractGame } from '../../server/hosted/contractGame.ts';
import type { CollectionName } from '../../src/records/collections.ts';
import { field, type Reading, readings, translations } from './translations.ts';

const never = 'false';

/** Rules that many collections share. They need no translation of their own. */
const shared = new Map<CollectionRules['read'], string>([
  [closed.read, never],
  [published.read, 'isSignedIn()'],
  [contractGame.rules.things.read, 'isSignedIn()'],
  [ownOnly.read, 'isPlayer(id)'],
  [belowOwn.read, 'isPlayer(root)'],
]);

/** Returns undefined for a rule that has no translation. */
function condition(name: string, { read }: CollectionRules, reading: Reading): string | undefined {
  const translated = translations[name as CollectionName]?.[reading];
  if (translated === undefined) return shared.get(read);
  if (translated === never) return never;
  // The rules language counts an error on one side of `||` as false, so such a condition alone could let strangers
  // in.
  return translated === 'true' ? 'isSignedIn()' : `isSignedIn() && (${translated})`;
}

/**
 * Returns the project's rules. They only allow reading: phones write through the functions, which know the game's own
 * rules.
 */
export function accessRules(table: RuleTable): string {
  const matches = Object.entries(table).flatMap(([name, rules]) => {
    const allowed = new Map<string, Reading[]>();
    for (const reading of readings) {
      const text = condition(name, rules, reading) ?? never;
      if (text !== never) allowed.set(text, [...(allowed.get(text) ?? []), reading]);
    }
    if (allowed.size === 0) return [];
    const lines = [...allowed].map(([text, on]) => `      allow ${on.join(', ')}: if ${text};`);
    return [`    match ${pattern(name)} {`, ...lines, '    }'];
  });
  return [...head, ...matches, '  }', '}', ''].join('\n');
}

/**
 * Returns the collections that players may read in the game, but that the project refuses for lack of a translation.
 */
export const untranslated = (table: RuleTable): string[] =>
  Object.keys(table).filter((name) =>
    readings.some((reading) => condition(name, table[name]!, reading) === undefined),
  );

/**
 * Returns a pattern such as `/games_v1/{root}/chat/{id}`: the last document's id is `id`, that of the outermost one
 * above it `root`.
 */
function pattern(name: string): string {
  const parts = name.split('/');
  const ids = parts.map((_part, at) => (at === parts.length - 1 ? 'id' : at === 0 ? 'root' : `above${at}`));
  return parts.map((part, at) => `/${part}/{${ids[at]}}`).join('');
}

const head = [
  "rules_version = '2';",
  '// Made by `npm run hosted` from the access rules of the game. What is not allowed here is refused.',
  'service cloud.firestore {',
  '  match /databases/{database}/documents {',
  '    function isSignedIn() { return request.auth != null; }',
  '    function player() { return request.auth.uid; }',
  '    function isPlayer(id) { return isSignedIn() && player() == id; }',
  '    function above(kind, id) { return get(/databases/$(database)/documents/$(kind)/$(id)).data; }',
  `    function plays(game) { return player() in ${field("above('games_v1', game)", 'games_v1', 'players')}; }`,
  `    function belongs(group) { return player() in ${field("above('groups', group)", 'groups', 'memberIds')}; }`,
  '    match /requests/{root}/carried/{id} {',
  '      allow get: if isPlayer(root);',
  '    }',
];
