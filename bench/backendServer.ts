import type { CollectionRules } from '../server/documents/AccessRules';
import { startServer } from '../server/main';

/** The server under measurement, in a process of its own: argument 2 is its data folder. */
const rule = (...indexes: string[][]): CollectionRules => ({ read: () => true, write: () => true, indexes });

const server = await startServer({
  port: 0,
  dataDir: process.argv[2]!,
  topics: [],
  rules: {
    games: rule(['players']),
    'games/chat': rule(['time'], ['type']),
    requests: rule(['createdBy']),
    groups: rule(['memberIds'], ['invitedIds']),
    spotlight: rule(['playerId']),
  },
});
process.send?.({ url: server.url });
let mostMemory = 0;
setInterval(() => {
  mostMemory = Math.max(mostMemory, process.memoryUsage().rss);
}, 250).unref();
process.on('message', () => process.send?.({ mostMemory }));
