import type { RuleTable } from '../AccessRules';
import { published } from './players';

export const contentRules: RuleTable = {
  daily_content: { ...published, indexes: [['date']] },
  // Players only throw away what they have dealt with.
  inbox: {
    indexes: [['playerId']],
    read: ({ playerId, data }) => !data || data.playerId === playerId,
    write: ({ playerId, before, after }) => !after && before?.playerId === playerId,
  },
};
