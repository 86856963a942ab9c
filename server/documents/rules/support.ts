import { closed, type TopicRules } from './common';

export const supportRules = {
  // Players can create reports, but not read them.
  support_incidents: {
    read: closed.read,
    write: ({ playerId, before, after }) =>
      !before && after?.createdBy === playerId && after.playerId === playerId,
  },
} satisfies TopicRules;
