import type { RuleTable } from '../AccessRules';
import { contentRules } from './content';
import { gameRules } from './games';
import { inventoryRules } from './inventory';
import { playerRules } from './players';

/** Access rules of all collections, one topic a file. A collection without rules is closed. */
export const rules: RuleTable = { ...playerRules, ...gameRules, ...inventoryRules, ...contentRules };
