import { documentPath } from '../../src/records/documentPath';
import { day } from '../../src/state/durations';
import { dailyPackFor } from '../content/dailyWords';
import type { FunctionTopic } from './Functions';

/** Returns all dates that are today, or soon will be, in some time zone. */
const nearbyDays = () =>
  [-1, 0, 1, 2].map((days) =>
    new Date(Date.now() + days * day).toISOString().slice(0, 10).replaceAll('-', ''),
  );

const publishDailyWords = 'publish daily words';

export const dailyWords: FunctionTopic = {
  jobs: [
    {
      name: publishDailyWords,
      everySeconds: 600,
      run: ({ documents }) => {
        for (const dateKey of nearbyDays()) {
          const path = documentPath('daily_content', `daily_${dateKey}`);
          if (!documents.get(path)) documents.set(path, dailyPackFor(dateKey));
        }
      },
    },
  ],
};
