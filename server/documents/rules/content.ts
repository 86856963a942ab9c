import type { RuleTable } from '../AccessRules';
import { published } from './players';

export const contentRules: RuleTable = {
  daily_content: published,
  inbox: { read: () => false, write: () => false },
};
