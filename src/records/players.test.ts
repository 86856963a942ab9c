import { expect, test } from 'vitest';
import { Timestamp } from '../backend/Timestamp';
import {
  emptyPlayerRecord,
  isEmptyPlayer,
  isPlayerOnline,
  type PlayerRecord,
  playerDisplayName,
} from './PlayerRecord';
import { privateUserDataToJson, readPrivateUserData } from './PrivateUserData';
import { newUserData, readUserData, type UserData, userDataToJson, visiblePhoto } from './UserData';
import { presenceNow } from './UserPresenceData';

const createdAt = new Timestamp(1_700_000_000, 123_456_000);

const player = (user: Partial<UserData>, presence = presenceNow('online')): PlayerRecord => ({
  user: { ...newUserData('', 'p1', 'maxpainter7', ''), ...user },
  presence,
});

test('a player document is written back unchanged', () => {
  const stored = { id: 'p1', name: 'max', created_at: createdAt };
  const user = readUserData(stored);
  expect(user.isVerified).toBe(false);
  expect(userDataToJson(user)).toEqual({ ...stored, isVerified: false });
  expect(userDataToJson({ ...user, email: 'max@example.org' })).not.toHaveProperty('email');
  expect(readUserData({ ...stored, stats: { games: 4 } }).stats).toMatchObject({ games: 4, drawings: 0 });
  for (const key of ['id', 'name', 'created_at']) {
    expect(() => readUserData({ ...stored, [key]: undefined }), key).toThrow(TypeError);
  }
});

test('returns names and photos as others see them', () => {
  expect(playerDisplayName(player({}))).toBe('Maxpainter7');
  expect(playerDisplayName(player({ displayName: 'Max P.' }))).toBe('Max P.');
  expect(playerDisplayName(player({ name: 'q' }))).toBe('q');
  for (const blank of ['\u200b\u200b\u200b', '\u3164 \u2800'])
    expect(playerDisplayName(player({ displayName: blank }))).toBe('Maxpainter7');
  const photo = 'https://graph.facebook.com/p1/picture';
  const { user } = player({ photo });
  expect(visiblePhoto(user, 'somebody')).toBe(photo);
  const shy = { ...user, hideAvatar: true };
  expect([visiblePhoto(shy, 'somebody'), visiblePhoto(shy, 'p1')]).toEqual(['', photo]);
  expect(visiblePhoto({ ...user, photo: 'https://example.org/p.png' }, 'p1')).toBe('');
  expect(isEmptyPlayer(emptyPlayerRecord)).toBe(true);
});

test('a player is online for less than a day after the last change', () => {
  const now = Timestamp.fromMillis(1_800_000_000_000);
  const seen = (hours: number, user = {}) =>
    isPlayerOnline(
      player(user, presenceNow('online', Timestamp.fromMillis(now.toMillis() - hours * 36e5))),
      now,
    );
  expect(seen(23.99)).toBe(true);
  expect(seen(24)).toBe(false);
  expect(seen(-30)).toBe(false);
  expect(seen(0, { suspended: true })).toBe(false);
});

test('a private record reads back, also one saved before the first progress', () => {
  expect(privateUserDataToJson(readPrivateUserData({ featureData: null }))).toEqual({ featureData: null });
  const early = readPrivateUserData({ featureData: { privateGroupsCreated: 1 } });
  expect(early.featureData).toMatchObject({ privateGroupsCreated: 1, playerProgress: { xp: 0 } });

  const playerProgress = {
    xp: 30,
    badges: ['bdgNewbie'],
    titles: [],
    levelStats: { 3: { completedAt: '2024-03-05T10:00:00.000Z', drawings: 2, guesses: 5 } },
    eventsBestScore: { guess_idioms: { score: 9, version: 1 } },
  };
  const featureData = { wordPack: null, playerProgress, privateGroupsCreated: null };
  const record = readPrivateUserData({ featureData });
  expect(record.featureData?.playerProgress.eventsBestScore?.guessIdioms?.score).toBe(9);
  expect(privateUserDataToJson(record)).toEqual({ featureData });
  const broken = { ...playerProgress, levelStats: { three: playerProgress.levelStats[3] } };
  expect(() => readPrivateUserData({ featureData: { playerProgress: broken } })).toThrow(TypeError);
});
