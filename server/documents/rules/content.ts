import { published, type TopicRules } from './common';

export const contentRules = {
  daily_content: published,
  // Players only throw away what they have dealt with.
  inbox: {
    read: ({ playerId, data }) => !data || data.playerId === playerId,
    write: ({ playerId, before, after }) => !after && before?.playerId === playerId,
  },
} satisfies TopicRules;
