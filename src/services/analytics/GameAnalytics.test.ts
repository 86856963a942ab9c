import { beforeEach, expect, test, vi } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { emptyPlayerRecord, type PlayerRecord } from '../../records/PlayerRecord';
import { TrackingEvent } from '../../records/tracking';
import { eventLogDestinations } from './destinations';
import { GameAnalytics } from './GameAnalytics';

type Written = [destination: string, name: string, properties?: Readonly<Record<string, unknown>>];
let written: Written[];
let player: PlayerRecord | undefined;
let analytics: GameAnalytics;

const hoursAgo = (hours: number) => Timestamp.fromMillis(Date.now() - hours * 3_600_000);
const sent = async () => {
  await Promise.resolve();
  return written.splice(0);
};

beforeEach(() => {
  written = [];
  player = undefined;
  const log = { write: (...entry: Written) => void written.push(entry) };
  analytics = new GameAnalytics(eventLogDestinations(log), () => player);
});

test('the first event of its kind since the start is marked, and the given properties aren’t modified', async () => {
  const properties = { tab: 1 };
  analytics.logEvent(TrackingEvent.homeScreen, properties);
  analytics.logEvent(TrackingEvent.homeScreen, properties);
  expect(await sent()).toEqual([
    ['product', 'home_screen', { tab: 1, session_first: true }],
    ['product', 'home_screen', { tab: 1 }],
  ]);
  expect(properties).toEqual({ tab: 1 });
});

test('repeats are left out on request', async () => {
  for (let call = 0; call < 4; call++) analytics.logEvent(TrackingEvent.transaction, { coins: 5 }, true);
  expect(await sent()).toHaveLength(2);
  analytics.logEvent(TrackingEvent.transaction, { coins: 6 }, true);
  expect(await sent()).toHaveLength(1);
  analytics.logEvent(TrackingEvent.transaction, { coins: 7 }, false, true);
  expect(await sent()).toEqual([]);
});

test('events have data of the signed-in player', async () => {
  player = { ...emptyPlayerRecord, user: { ...emptyPlayerRecord.user, id: 'maya', createdAt: hoursAgo(47) } };
  analytics.logEvent(TrackingEvent.shopView);
  expect(await sent()).toEqual([
    [
      'product',
      'shop_view',
      {
        session_first: true,
        player_level: 0,
        player_drawings: 0,
        player_guesses: 0,
        player_games: 0,
        player_install_day: 1,
      },
    ],
  ]);
});

test('a new level is reported to all three destinations, some levels as milestones', async () => {
  analytics.reportLevelUp(6, 7);
  const names = (await sent()).map(([destination, name]) => `${destination} ${name}`);
  expect(names.sort()).toEqual([
    'attribution t5nxea',
    'backend level_7',
    'backend level_up',
    'product level_up',
  ]);
  analytics.reportLevelUp(7, 8);
  expect(await sent()).toHaveLength(3);
});

test('a failing destination affects neither the game nor the others', async () => {
  const broken = new GameAnalytics(
    {
      ...eventLogDestinations({
        write: () => {
          throw new Error('full');
        },
      }),
      product: Promise.reject(new Error('no start')),
    },
    () => player,
  );
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(() => broken.reportLevelUp(1, 2)).not.toThrow();
  await new Promise((resolve) => setTimeout(resolve));
  // Two for the backend, one each for attribution and product analytics.
  expect(warn).toHaveBeenCalledTimes(4);
  warn.mockRestore();
});
