import { closed, type TopicRules } from './common';

export const supportRules = {
  // Reports are filed, never read back.
  support_incidents: {
    read: closed.read,
    write: ({ playerId, before, after }) =>
      !before && after?.createdBy === playerId && after.playerId === playerId,
  },
} satisfies TopicRules;
