import { NEVER } from 'rxjs';
import { expect, test } from 'vitest';
import { OwnPresence } from './OwnPresence';
import type { PlayerRepository } from './PlayerRepository';

test("takes the server's time from its answers, not from what was stored yesterday", async () => {
  let tell = (_milliseconds: number) => {};
  const repository = {
    watchServerTime: (onTime: typeof tell) => {
      tell = onTime;
      return () => {};
    },
    setPresence: async () => tell(Date.now() + hour),
  };
  const hour = 3_600_000;
  const presence = new OwnPresence(repository as unknown as PlayerRepository, NEVER);
  // A clock that ticks between two reads gives -0, which is not 0 to `toBe`.
  const hoursAhead = () => Math.round((presence.serverNow().toMillis() - Date.now()) / hour) + 0;
  tell(Date.now() - 24 * hour);
  expect(hoursAhead()).toBe(0);
  await presence.setPresence(true);
  expect(hoursAhead()).toBe(1);
});
