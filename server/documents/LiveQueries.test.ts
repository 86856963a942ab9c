import { expect, it } from 'vitest';
import type { Query } from '../../src/backend/Documents';
import type { Changes } from '../../src/backend/shared/protocol';
import { Services } from '../Services';
import type { CollectionRules } from './AccessRules';

it("keeps limited results equal to the store's, and sends all their documents", () => {
  let state = 7;
  const roll = (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
  const things = { read: () => true, write: () => true };
  const services = new Services({
    rules: { things },
    kinds: { things: { indexes: [['a'], ['b']] } },
    topics: [],
  });
  const a = { field: ['a'] };
  const queries: Query[] = [
    { collection: ['things'], limit: 3 },
    { collection: ['things'], limit: 1, orderBy: [a] },
    { collection: ['things'], limit: 5, orderBy: [{ ...a, descending: true }] },
    { collection: ['things'], limit: 4, orderBy: [a], where: [{ field: ['b'], is: '==', value: 'x' }] },
    { collection: ['things'], limit: 4, orderBy: [{ field: ['b'] }, a] },
    { collection: ['things'], where: [{ field: ['b'], is: 'array-contains', value: 'y' }] },
  ];
  const members = queries.map(() => new Set<string>());
  const versions = new Map<string, number>();
  const take = ({ documents, queries: news, refused = [] }: Changes) => {
    for (const [path, version] of documents) versions.set(path, version);
    for (const [id, { all, added = [], removed = [] }] of news) {
      if (all) members[id] = new Set(all);
      for (const member of added) members[id]!.add(member);
      for (const member of removed) members[id]!.delete(member);
    }
    expect(refused).toEqual([]);
  };
  const watcher = { playerId: 'ada', send: take };
  for (const [id, query] of queries.entries()) {
    take(services.live.watchQuery(watcher, id, query, new Map()));
  }
  for (let step = 0; step < 1500; step++) {
    services.commits.run((documents) => {
      for (let write = 0; write <= roll(3); write++) {
        const path = ['things', `id${roll(15)}`];
        if (roll(3) === 0) documents.delete(path);
        else documents.set(path, { a: roll(10), b: roll(2) ? 'x' : ['x', 'y'] });
      }
    });
    for (const [id, query] of queries.entries()) {
      const found = services.store.query(query);
      expect([...members[id]!].sort(), `query ${id}, step ${step}`).toEqual(
        found.map((one) => one.id).sort(),
      );
      for (const { path, version } of found) expect(versions.get(path.join('/'))).toBe(version);
    }
  }
  services.close();
});

it('compares a change only with the queries of its own players, however many others watch', () => {
  const games = { read: () => true, write: () => true };
  const services = new Services({
    rules: { games },
    kinds: { games: { indexes: [['players']] } },
    topics: [],
  });
  let compared = 0;
  const told: string[] = [];
  for (const playerId of Array.from({ length: 500 }, (_, at) => `p${at}`)) {
    const where = [{ field: ['players'], is: 'array-contains' as const, value: playerId }];
    const query: Query = {
      collection: ['games'],
      get where() {
        compared += 1;
        return where;
      },
    };
    services.live.watchQuery({ playerId, send: () => told.push(playerId) }, 1, query, new Map());
  }
  compared = 0;
  services.commits.run((documents) => documents.set(['games', 'g'], { players: ['p7', 'p8'] }));
  expect(told).toEqual(['p7', 'p8']);
  expect(compared).toBeLessThan(10);
  services.close();
});

it('ends a live query for which a change makes the backend read too much', () => {
  const things = { read: () => true, write: () => true };
  const services = new Services({ rules: { things }, kinds: { things: { indexes: [['a']] } }, topics: [] });
  const path = (at: number) => ['things', `id${at}`];
  services.commits.run((documents) => {
    for (let at = 0; at < 40; at++) documents.set(path(at), { a: at, text: 'x'.repeat(500_000) });
  });
  const news: Changes[] = [];
  const watcher = { playerId: 'ada', send: (changes: Changes) => news.push(changes) };
  const query: Query = { collection: ['things'], limit: 20, orderBy: [{ field: ['a'] }] };
  services.live.watchQuery(watcher, 1, query, new Map());
  services.commits.run((documents) => documents.delete(path(0)));
  expect(news.pop()?.queries).toEqual([[1, { added: ['id20'], removed: ['id0'] }]]);
  services.commits.run((documents) => {
    for (let at = 1; at < 20; at++) documents.delete(path(at));
  });
  expect(news.pop()?.refused).toEqual([[1, expect.objectContaining({ code: 'resource-exhausted' })]]);
  services.close();
});

it('does only so much for one change, however many watch it', () => {
  const [group, drawing] = [
    ['things', 'group'],
    ['things', 'drawing'],
  ];
  const things: CollectionRules = { read: ({ get }) => get(group) !== undefined, write: () => true };
  const { commits, live, store } = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  const data = { text: 'x'.repeat(500_000), members: ['p99'] };
  commits.run((documents) => documents.set(group, data));
  const outcomes: unknown[] = [];
  const send = ({ documents, refused = [] }: Changes) =>
    outcomes.push(documents.length > 0 ? 'told' : refused[0]?.[1].code);
  for (let at = 0; at < 100; at++) live.watchDocument({ playerId: `p${at}`, send }, 1, drawing);
  const before = store.worked;
  commits.run((documents) => documents.set(drawing, data));
  expect(store.worked - before).toBeLessThan(3 * 500_000);
  expect([outcomes.length, new Set(outcomes)]).toEqual([100, new Set(['told', 'resource-exhausted'])]);
  expect(outcomes.at(-1)).toBe('told');
});

it('ends the watches of a player who has so many in one place that all changes there get slow', () => {
  const free = { read: () => true, write: () => true };
  const rules = { groups: free, 'groups/slots': free };
  const { commits, live } = new Services({ rules, kinds: { groups: {} }, topics: [] });
  commits.run((documents) => documents.set(['groups', 'g'], { memberIds: ['member'] }));
  const ended: string[] = [];
  const open = (playerId: string, id = 1) => {
    const send = ({ refused = [] }: Changes) => ended.push(...refused.map(() => playerId));
    live.watchQuery({ playerId, send }, id, { collection: ['groups', 'g', 'slots'] }, new Map());
  };
  open('member');
  open('guest');
  for (let at = 0; at < 1999; at++) open('greedy', at);
  expect([ended.length, new Set(ended)]).toEqual([1999, new Set(['greedy'])]);
  // Guests who are many don't keep a group's members from watching it.
  for (let at = 0; at < 1999; at++) open(`stranger ${at}`);
  expect(ended.slice(1999)).toEqual(['guest']);
});

it('tells again that a document is missing, since a query may have shown it in the meantime', () => {
  const things = { read: () => true, write: () => true };
  const { commits, live } = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  const shown = new Map<string, unknown>();
  const take = ({ documents }: Changes) => {
    for (const [path, , data] of documents) shown.set(path, data);
  };
  const watcher = { playerId: 'ada', send: take };
  const path = ['things', 'thing'];
  live.watchQuery(watcher, 1, { collection: ['things'] }, new Map());
  commits.run((documents) => documents.set(path, {}));
  commits.run((documents) => documents.delete(path));
  take(live.watchDocument(watcher, 2, path, 0));
  expect([...shown]).toEqual([['things/thing', null]]);
});
