import { expect, test } from 'vitest';
import { gameLikeText, likesText } from './gameChatTexts';

test('likes name the players who like the drawing', () => {
  const shown = [[], ['bo'], ['me'], ['me', 'bo']].map((players) =>
    likesText(Object.fromEntries(players.map((id) => [id, 'x'])), 'me', 'Bo'),
  );
  expect(shown).toEqual(['0 Like', 'Bo Liked', 'You Liked', 'You & Bo Liked']);
  expect(gameLikeText(['Ada'])).toBe('❤️ Ada liked this drawing');
  expect(gameLikeText(['Ada', 'Bo'])).toBe('❤️ Ada & Bo liked this drawing');
});
