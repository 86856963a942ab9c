import { afterEach, expect, it, vi } from 'vitest';
import { guessDraft } from './guessDraft';

afterEach(() => {
  vi.useRealTimers();
});

it('offers a hint for an ad once, also if the page is closed before the next move', () => {
  const draft = () => guessDraft('me', 'game', 'drawing');
  const first = draft();
  first.save({ tileSet: 'CATQWERTYUIO', commands: [{ type: 'start', ctime: 0 }] });
  first.endHintOffer();
  const reopened = draft();
  expect(reopened.read()?.commands).toHaveLength(1);
  expect(reopened.isHintOffered).toBe(false);
});

it('drops the oldest unfinished guesses when there are too many', () => {
  vi.useFakeTimers();
  const drafts = Array.from({ length: 103 }, (_, index) => guessDraft('me', `game${index}`, 'drawing'));
  const move = (draft?: (typeof drafts)[number]) => {
    vi.advanceTimersByTime(1000);
    draft?.save({ tileSet: 'CATQWERTYUIO', commands: [] });
  };
  for (const draft of drafts.slice(0, 100)) move(draft);
  move(drafts[0]);
  for (const draft of drafts.slice(100)) move(draft);
  const lost = drafts.flatMap((draft, index) => (draft.read() ? [] : [index]));
  expect(lost).toEqual([1, 2, 3]);
});
