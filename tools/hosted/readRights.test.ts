import { expect, test } from 'vitest';
import { AccessRules } from '../../server/documents/AccessRules';
import type { DocumentSource } from '../../server/documents/DocumentSource';
import { rules } from '../../server/documents/rules/index';
import type { Filter, Query, StoredMap } from '../../src/backend/Documents';
import { accessRules } from './accessRules';

/** Ada and Bob are in the private group, Eve is a stranger. */
const stored: Readonly<Record<string, StoredMap>> = {
  'groups/owls': { type: 'private', memberIds: ['ada', 'bob'], invitedIds: [] },
  'games_v1/game': { players: ['ada', 'bob'] },
};
const is = (field: string, value: string | boolean): Filter => ({ field: [field], is: '==', value });
const has = (field: string, value: string): Filter => ({ field: [field], is: 'array-contains', value });

type Case = readonly [collection: string, where: readonly Filter[], limit: number | undefined, who: string];
const cases: readonly Case[] = [
  ['drawings_v3', [is('archived', true)], undefined, ''],
  ['drawings_v3', [is('archived', true)], 10, ''],
  ['drawings_v3', [], 10, ''],
  ['drawings_v3', [is('gid', 'owls'), is('archived', true)], undefined, 'ada bob'],
  ['drawings_v3', [is('gid', 'owls')], 10, 'ada bob eve'],
  ['drawings_v3', [is('pid', 'ada')], 10, 'ada bob eve'],
  ['drawings_v3', [is('pid', 'ada')], undefined, ''],
  ['users', [], 10, 'ada bob eve'],
  ['users', [is('name', 'ada')], undefined, ''],
  ['presence', [], 10, ''],
  ['spotlight', [is('playerId', 'ada')], undefined, 'ada bob eve'],
  ['spotlight', [], 10, ''],
  ['groups', [is('type', 'public')], 10, ''],
  ['games_v1', [has('players', 'ada')], undefined, 'ada'],
  ['games_v1', [], 10, ''],
  ['games_v1/game/chat', [], undefined, 'ada bob'],
  ['matchmaking', [is('createdBy', 'ada'), is('matched', false)], undefined, 'ada'],
  ['inbox', [is('playerId', 'ada')], undefined, 'ada'],
  ['groups', [has('memberIds', 'ada')], undefined, 'ada'],
  ['groups/owls/group_chat', [], undefined, 'ada bob'],
  ['inventory', [], 10, ''],
];

const localRules = new AccessRules(rules);
const store = {
  get: (path) => {
    const data = stored[path.join('/')];
    return data && { id: path.at(-1)!, path, version: 1, data };
  },
  query: () => [],
} as Partial<DocumentSource> as DocumentSource;

function mayListLocally(playerId: string, query: Query): boolean {
  try {
    localRules.query(playerId, query, store);
    return true;
  } catch {
    return false;
  }
}

/** Evaluates the conditions for lists in the hosted rules, whose language is nearly JavaScript. */
function mayListHosted(playerId: string, { collection, where = [], limit }: Query): boolean {
  const names = collection.filter((_part, at) => at % 2 === 0);
  const pattern = names.map((name, at) => `/${name}/{${at === names.length - 1 ? 'id' : 'root'}}`).join('');
  const block = accessRules(rules).split(`match ${pattern} {`)[1]?.split('}')[0] ?? '';
  const condition = /allow (?:get, )?list: if (.*);/.exec(block)?.[1] ?? 'false';
  const listed = (value: unknown) =>
    Array.isArray(value) ? Object.fromEntries(value.map((one) => [one, true])) : value;
  const known = where.map(({ field, is: how, value }) => [
    field[0],
    how === '==' ? value : { [String(value)]: true },
  ]);
  const listOf = (path: string, field: string) => listed(stored[path]?.[field]) ?? {};
  const belongs = (id: string) => playerId in (listOf(`groups/${id}`, 'memberIds') as object);
  const plays = (id: string) => playerId in (listOf(`games_v1/${id}`, 'players') as object);
  const scope = {
    isSignedIn: () => true,
    isPlayer: (id: string) => id === playerId,
    player: () => playerId,
    belongs,
    plays,
    root: collection[1],
    id: undefined,
    request: { query: { limit } },
    // Fields without a filter are null.
    resource: { data: new Proxy(Object.fromEntries(known), { get: (data, field) => data[field] ?? null }) },
  };
  const inLists = condition.replaceAll(/player\(\) in (resource\.data\.\w+)/g, '(player() in ($1 ?? {}))');
  return new Function(...Object.keys(scope), `return ${inLists}`)(...Object.values(scope));
}

test.each(cases)(
  'both backends let the same players list %s by %j, %s at most',
  (path, where, limit, who) => {
    const query = { collection: path.split('/'), where, limit };
    const allowed = (may: typeof mayListLocally) =>
      ['ada', 'bob', 'eve'].filter((id) => may(id, query)).join(' ');
    expect([allowed(mayListLocally), allowed(mayListHosted)]).toEqual([who, who]);
  },
);
