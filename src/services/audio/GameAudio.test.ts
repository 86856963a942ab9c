import { beforeEach, expect, test, vi } from 'vitest';
import { GameAudio } from './GameAudio';

let players: { sounds: string[]; speeds: number[]; idle: boolean }[];
let stored: Map<string, boolean>;

function createAudio(): GameAudio {
  const preferences = {
    prefGetBool: (key: string) => stored.get(key),
    prefSetBool: async (key: string, value: boolean) => Boolean(stored.set(key, value)),
  };
  return new GameAudio(preferences, () => {
    const player = {
      sounds: [] as string[],
      speeds: [] as number[],
      idle: true,
      prepare() {},
      play(sound: string, speed: number) {
        player.sounds.push(sound);
        player.speeds.push(speed);
        player.idle = false;
      },
      stop() {
        player.idle = true;
      },
    };
    players.push(player);
    return player;
  });
}

beforeEach(() => {
  players = [];
  stored = new Map();
});

test('each channel has its own player; -1 uses extra players, which are reused when idle', () => {
  const audio = createAudio();
  audio.playSound('audio/whoosh.mp3');
  audio.playSound('audio/coin_hit.mp3', 2);
  audio.playSound('audio/coin_hit.mp3', -1);
  audio.playSound('audio/box_open.mp3', -1);
  expect(players.map(({ sounds }) => sounds)).toEqual([
    ['audio/whoosh.mp3'],
    ['audio/coin_hit.mp3'],
    ['audio/coin_hit.mp3'],
    ['audio/box_open.mp3'],
  ]);
  players[1]!.idle = true;
  audio.playSound('audio/tile_place.mp3', -1);
  expect(players[1]!.sounds).toContain('audio/tile_place.mp3');
});

test('switching sounds off also silences delayed ones, and is saved', () => {
  vi.useFakeTimers();
  const audio = createAudio();
  audio.playSoundAfter(100, 'audio/whoosh.mp3');
  audio.setSoundEnabled(false);
  vi.advanceTimersByTime(200);
  audio.playSound('audio/whoosh.mp3');
  vi.useRealTimers();
  expect(players.flatMap(({ sounds }) => sounds)).toEqual([]);
  expect(createAudio().enabled).toBe(false);
});

test('the sounds of a solved word’s letters rise in pitch, and start low again with the next word', () => {
  vi.useFakeTimers();
  const audio = createAudio();
  for (const pause of [...Array(11).fill(200), 3000, 200]) {
    audio.playSound('audio/guess_correct_word.mp3');
    vi.advanceTimersByTime(pause);
  }
  vi.useRealTimers();
  const [first, second, third, ...others] = players[0]!.speeds;
  const next = others.pop();
  expect([first, next]).toEqual([1, 1]);
  expect(second).toBeGreaterThan(1);
  expect(third).toBeGreaterThan(second!);
  expect(Math.min(...others)).toBeGreaterThan(third!);
});
