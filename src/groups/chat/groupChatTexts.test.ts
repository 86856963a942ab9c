import { expect, test } from 'vitest';
import { likedDrawingText, likesText, raceText } from './groupChatTexts';

const nameOf = (id: string) => (id === 'me' ? 'You' : id.toUpperCase());

test.each([
  [[], '0 Likes'],
  [['bo'], '1 Like'],
  [['me'], 'You liked'],
  [['me', 'bo', 'cy'], 'You & 2 liked'],
])('liked by %s', (players, text) => {
  expect(likesText(Object.fromEntries(players.map((id) => [id, 'x'])), 'me')).toBe(text);
});

test('the player who liked it last comes first', () => {
  expect(likedDrawingText('me', ['me'], nameOf)).toBe('You liked this drawing');
  expect(likedDrawingText('ada', ['bo'], nameOf)).toBe('ADA & BO liked this drawing');
  expect(likedDrawingText('ada', ['bo', 'cy'], nameOf)).toBe('ADA & 2 liked this drawing');
});

test.each([
  [[], 'Weekly Race has concluded!'],
  [['ada'], 'Weekly Race has concluded! ADA won the #1 position'],
  [['ada', 'me', 'bo'], 'Weekly Race has concluded! You+2 won the #1 position'],
])('a race won by %s', (winners, text) => {
  expect(raceText(winners, nameOf, 'me')).toBe(text);
});
