import { expect, test } from 'vitest';
import { AccessRules } from '../../server/documents/AccessRules';
import type { DocumentSource } from '../../server/documents/DocumentSource';
import { rules } from '../../server/documents/rules/index';
import type { Filter, Query, StoredMap } from '../../src/backend/Documents';
import { accessRules } from './accessRules';
import type { Reading } from './translations';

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

/** Evaluates a condition of the hosted rules, whose language is nearly JavaScript. */
function isAllowedHosted(
  reading: Reading,
  playerId: string,
  path: readonly string[],
  /** The read document, or what a query's filters say of it; null if there is none. */
  data: object | null,
  limit?: number,
): boolean {
  const names = path.filter((_part, at) => at % 2 === 0);
  const ids = names.map((_name, at) => (at === names.length - 1 ? 'id' : at === 0 ? 'root' : `above${at}`));
  const pattern = names.map((name, at) => `/${name}/{${ids[at]}}`).join('');
  const block = accessRules(rules).split(`match ${pattern} {`)[1]?.split('\n    }')[0] ?? '';
  const condition =
    block.split('\n').flatMap((line) => {
      const [, on = '', text = ''] = /allow (.*?): if (.*);/.exec(line) ?? [];
      return on.split(', ').includes(reading) ? [text] : [];
    })[0] ?? 'false';
  const listed = (value: unknown) =>
    Array.isArray(value) ? Object.fromEntries(value.map((one) => [one, true])) : value;
  const listOf = (key: string, field: string) => listed(stored[key]?.[field]) ?? {};
  const known = Object.fromEntries(
    Object.entries(data ?? {}).map(([field, value]) => [field, listed(value)]),
  );
  const scope = {
    isSignedIn: () => true,
    isPlayer: (id: string) => id === playerId,
    player: () => playerId,
    belongs: (id: string) => playerId in (listOf(`groups/${id}`, 'memberIds') as object),
    plays: (id: string) => playerId in (listOf(`games_v1/${id}`, 'players') as object),
    root: path[1],
    id: path.length % 2 === 0 ? path.at(-1) : undefined,
    request: { query: { limit } },
    // Missing fields are null.
    resource: data && { data: new Proxy(known, { get: (found, field: string) => found[field] ?? null }) },
  };
  const inLists = condition.replaceAll(/player\(\) in (resource\.data\.\w+)/g, '(player() in ($1 ?? {}))');
  return Boolean(new Function(...Object.keys(scope), `return ${inLists}`)(...Object.values(scope)));
}

function mayListHosted(playerId: string, { collection, where = [], limit }: Query): boolean {
  const known = where.map(({ field, is: how, value }) => [field[0], how === '==' ? value : [value]]);
  return isAllowedHosted('list', playerId, collection, Object.fromEntries(known), limit);
}

/** A document with all fields that any rule looks at. It belongs to Ada, and is shared with Bob. */
const shared: StoredMap = {
  ...stored['groups/owls'],
  ...stored['games_v1/game'],
  playerId: 'ada',
  createdBy: 'ada',
  pid: 'ada',
  gid: 'owls',
};

test.each(Object.keys(rules))('both backends let the same players read %s', (name) => {
  const parts = name.split('/');
  const top = { groups: 'owls', games_v1: 'game' }[parts[0]!] ?? 'ada';
  const path = parts.flatMap((part, at) => [part, at === 0 && parts.length > 1 ? top : 'ada']);
  const mayReadLocally = (playerId: string, data: StoredMap | undefined) => {
    try {
      localRules.checkRead(playerId, path, data, store);
      return true;
    } catch {
      return false;
    }
  };
  for (const data of [shared, undefined]) {
    const players = ['ada', 'bob', 'eve'];
    const hosted = players.filter((id) => isAllowedHosted('get', id, path, data ?? null));
    expect(hosted, data ? 'a document' : 'a missing one').toEqual(
      players.filter((id) => mayReadLocally(id, data)),
    );
  }
});

test.each(cases)(
  'both backends let the same players list %s by %j, %s at most',
  (path, where, limit, who) => {
    const query = { collection: path.split('/'), where, limit };
    const allowed = (may: typeof mayListLocally) =>
      ['ada', 'bob', 'eve'].filter((id) => may(id, query)).join(' ');
    expect([allowed(mayListLocally), allowed(mayListHosted)]).toEqual([who, who]);
  },
);
