import type { CollectionRules } from '../server/documents/AccessRules';
import { startServer } from '../server/main';

/** The measured server, in its own process. Its first argument is the data folder. */
const kinds = {
  games: { indexes: [['players']] },
  'games/chat': { indexes: [['time'], ['type']] },
  requests: { indexes: [['createdBy']] },
  groups: { indexes: [['memberIds'], ['invitedIds']] },
  spotlight: { indexes: [['playerId']] },
};
const open: CollectionRules = { read: () => true, write: () => true };
const rules = Object.fromEntries(Object.keys(kinds).map((name) => [name, open]));

const server = await startServer({ port: 0, dataDir: process.argv[2]!, topics: [], kinds, rules });
process.send?.({ url: server.url });
let mostMemory = 0;
setInterval(() => {
  mostMemory = Math.max(mostMemory, process.memoryUsage().rss);
}, 250).unref();
process.on('message', () => process.send?.({ mostMemory }));
