import { published, type TopicRules } from './common';

export const contentRules = {
  daily_content: published,
  // Players may only read and delete their messages.
  inbox: {
    read: ({ playerId, data }) => !data || data.playerId === playerId,
    write: ({ playerId, before, after }) => !after && before?.playerId === playerId,
  },
} satisfies TopicRules;
