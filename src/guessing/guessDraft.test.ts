import { afterEach, expect, it, vi } from 'vitest';
import { guessDraft } from './guessDraft';

afterEach(() => {
  vi.useRealTimers();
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
