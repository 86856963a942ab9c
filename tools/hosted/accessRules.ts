import type { CollectionRules, RuleTable } from '../../server/documents/AccessRules.ts';
import { belowOwn, closed, ownOnly, published } from '../../server/documents/rules/common.ts';
import type { CollectionName } from '../../src/records/collections.ts';
import { type Action, actions, translations } from './translations.ts';

const never = 'false';

/** For collections that hold nothing of value. */
export const open: CollectionRules = { read: () => true, write: () => true };

/** Rules that many collections share are known by themselves. */
const shared = new Map<CollectionRules['read'] | CollectionRules['write'], string>([
  [closed.read, never],
  [closed.write, never],
  [published.read, 'isSignedIn()'],
  [open.read, 'isSignedIn()'],
  [open.write, 'isSignedIn()'],
  [published.write, never],
  [ownOnly.read, 'isPlayer(id)'],
  [ownOnly.write, 'isPlayer(id)'],
  [belowOwn.read, 'isPlayer(root)'],
  [belowOwn.write, 'isPlayer(root)'],
]);

const isRead = (action: Action) => action === 'get' || action === 'list';

/** Undefined for a rule that nobody has said in the project's language. */
function condition(name: string, rules: CollectionRules, action: Action): string | undefined {
  const known = shared.get(isRead(action) ? rules.read : rules.write);
  const translated = translations[name as CollectionName]?.[action];
  // An "or" would let strangers in: there, what fails on one side counts as untrue.
  return (
    known ?? (translated && (translated === 'true' ? 'isSignedIn()' : `isSignedIn() && (${translated})`))
  );
}

export function accessRules(table: RuleTable): string {
  const matches = Object.entries(table).flatMap(([name, rules]) => {
    const allowed = new Map<string, Action[]>();
    for (const action of actions) {
      const text = condition(name, rules, action) ?? never;
      if (text !== never) allowed.set(text, [...(allowed.get(text) ?? []), action]);
    }
    if (allowed.size === 0) return [];
    const lines = [...allowed].map(([text, on]) => `      allow ${on.join(', ')}: if ${text};`);
    return [`    match ${pattern(name)} {`, ...lines, '    }'];
  });
  return [...head, ...matches, '  }', '}', ''].join('\n');
}

/** What the game allows somebody and the project has to refuse, because its language can't say when. */
export function refusedWrites(table: RuleTable): Array<readonly [name: string, actions: readonly Action[]]> {
  return Object.entries(table).flatMap(([name, rules]) => {
    const refused = actions.filter((action) => condition(name, rules, action) === undefined);
    return refused.length > 0 ? [[name, refused] as const] : [];
  });
}

/** `/games_v1/{root}/chat/{id}`: the last document is `id`, the outermost one above it `root`. */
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
  "    function plays(game) { return player() in above('games_v1', game).players; }",
  "    function belongs(group) { return player() in above('groups', group).memberIds; }",
];
