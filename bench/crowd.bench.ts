import { Services } from '../server/Services';
import type { Query } from '../src/backend/Documents';
import type { Report } from './run';

const open = { read: () => true, write: () => true };
const watcher = (playerId: string) => ({ playerId, send: () => {} });

function middle(times: number[]): number {
  return times.sort((a, b) => a - b)[times.length >> 1]!;
}

/**
 * Returns the median time of each action in milliseconds. They take turns, so that whatever else the computer does slows
 * them all down alike.
 */
function timesOf(count: number, ...actions: ((turn: number) => void)[]): number[] {
  const times = actions.map((): number[] => []);
  for (let turn = 0; turn < count; turn++) {
    for (const [at, action] of actions.entries()) {
      const started = performance.now();
      action(turn);
      times[at]!.push(performance.now() - started);
    }
  }
  return times.map(middle);
}

/** Checks that a player's requests don't get slower with the amount of data that all players have stored. */
export async function run(report: Report): Promise<void> {
  const services = new Services({ rules: { chats: open, 'chats/chat': open }, kinds, topics: [] });
  const { commits, live } = services;
  const send = (chat: string, time: number) =>
    commits.run((documents) =>
      documents.set(['chats', chat, 'chat', `m${time}`], {
        m_time: time,
        m_type: time % 4,
        m_text: 'Nice one!',
      }),
    );
  for (let time = 0; time < 5000; time++) send('old', time);
  for (const chat of ['old', 'new']) {
    const newest: Query = {
      collection: ['chats', chat, 'chat'],
      where: [{ field: ['m_type'], is: 'in', value: [0, 1, 2, 3] }],
      orderBy: [{ field: ['m_time'], descending: true }],
      limit: 100,
    };
    for (const player of ['ada', 'bo']) live.watchQuery(watcher(player), 1, newest, new Map());
  }
  const [empty, full] = timesOf(
    300,
    (turn) => send('new', turn),
    (turn) => send('old', 5000 + turn),
  ) as [number, number];
  const ratio = full / empty;
  report(
    'A message among 5,000, against one in a new chat',
    `${ratio.toFixed(2)} x`,
    'at most 1.5 x',
    ratio <= 1.5,
  );

  const strokes = 'x'.repeat(2000);
  for (let part = 0; part < 100; part++) {
    commits.run((documents) => {
      for (let at = 0; at < 1000; at++) {
        documents.set(['drawings_v3', `d${part}-${at}`], { pid: `p${at}`, gid: `g${part}`, db: strokes });
      }
      for (let at = 0; at < 200; at++) {
        const players = [`p${at}`, `p${(at + part + 1) % 1000}`];
        documents.set(['games_v1', `g${part}-${at}`], { players, status: 'active' });
      }
    });
  }
  const mine: Query = {
    collection: ['games_v1'],
    where: [{ field: ['players'], is: 'array-contains', value: 'p7' }],
  };
  const [games] = timesOf(50, () => services.store.query(mine)) as [number];
  report('My games among 20,000', `${games.toFixed(2)} ms`, 'below 5 ms', games < 5);
  services.close();
}

const kinds = {
  'chats/chat': { indexes: [['m_time'], ['m_type']] },
  games_v1: { indexes: [['players'], ['status']] },
  drawings_v3: { indexes: [['pid'], ['gid']] },
};
