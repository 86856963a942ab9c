import type { RuleTable } from '../AccessRules';
import { published } from './players';

export const contentRules: RuleTable = {
  spotlight: { indexes: [['playerId'], ['expiryAt']], read: () => true, write: published.write },
  daily_content: published,
  support_incidents: { read: () => false, write: ({ before }) => before === undefined },
  inbox: { read: () => false, write: () => false },
};
