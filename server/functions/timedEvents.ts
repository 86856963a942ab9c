import { collections } from '../../src/records/collections';
import { documentPath } from '../../src/records/documentPath';
import { readDrawingLibrary } from '../content/drawingLibrary';
import { eventIdOf, eventOfWeek, eventWeekOf } from '../content/events';
import type { FunctionTopic } from './Functions';

const publishEvents = 'publish events';

/** Publishes an event for each week, and the next one in advance. */
export const timedEvents: FunctionTopic = {
  jobs: [
    {
      name: publishEvents,
      everySeconds: 600,
      run: ({ documents, publish }) => {
        const now = eventWeekOf(documents.now);
        const weeks = [now, now + 1];
        for (const week of weeks) {
          if (documents.get(documentPath('events', eventIdOf(week)))) continue;
          const { event, drawings } = eventOfWeek(week, readDrawingLibrary());
          documents.set(documentPath('events', event.id), collections.events.write(event));
          for (const drawing of drawings) {
            documents.set(
              documentPath('events/drawings', event.id, drawing.id),
              collections['events/drawings'].write(drawing),
            );
          }
        }
        publish({ scrawlix_events: { eventIds: weeks.map(eventIdOf) } });
      },
    },
  ],
};
