import { expect, test } from 'vitest';
import { gameDataToJson, newGameData } from '../../src/records/GameData';
import { matchDataToJson, newMatchData } from '../../src/records/MatchData';
import { Services } from '../Services';

test("neither one player's many requests nor those of known players hide others who wait", () => {
  const services = new Services({ refuseUnindexed: true });
  const look = (id: string, playerId: string) =>
    services.commits.run((documents) =>
      documents.set(['matchmaking', id], matchDataToJson(newMatchData(id, playerId, `${id} drawn`))),
    );
  const play = (one: string, other: string) => {
    const game = newGameData(one, other, 'friends');
    services.commits.run((documents) => documents.set(['games_v1', game.id], gameDataToJson(game)));
  };
  const friends = Array.from({ length: 30 }, (_, at) => `friend${at}`);
  for (const [at, friend] of friends.entries()) {
    for (const other of [...friends.slice(0, at), 'ann', 'zoe', 'greedy', 'me']) play(friend, other);
  }
  for (const [one, other] of [
    ['greedy', 'ann'],
    ['greedy', 'zoe'],
    ['greedy', 'me'],
    ['ann', 'zoe'],
  ] as const)
    play(one, other);
  look('early', 'ann');
  look('late', 'zoe');
  for (let at = 0; at < 300; at++) look(`greedy${at}`, 'greedy');
  for (const friend of friends) look(friend, friend);
  look('mine', 'me');
  const found = (id: string) => services.store.get(['matchmaking', id])?.data;
  expect(found('mine')).toMatchObject({ matched: true, opponentId: 'zoe' });
  look('again', 'me');
  expect(found('again')).toMatchObject({ matched: true, opponentId: 'ann' });
  services.close();
});
