import { type Goal, isQuest } from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import { UiScreen } from '../../records/tracking';
import { appNavigator } from '../../ui/navigation/Navigator';
import { trackViewGroupScreen } from './trackViewGroupScreen';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** The page starts with this quest or race, and shows its later changes. */
    '/groupQuest': [group: Group, quest: Quest];
    '/weeklyRace': [group: Group, race: WeeklyRace];
    /** Shows all rewards of the player's groups that can be collected. */
    '/rewards': [];
  }
}

export function openGoal(group: Group, goal: Goal, from: UiScreen = UiScreen.groupHome): void {
  if (isQuest(goal)) void appNavigator.push('/groupQuest', [group, goal]);
  else void appNavigator.push('/weeklyRace', [group, goal]);
  trackViewGroupScreen(group, from, isQuest(goal) ? UiScreen.groupQuest : UiScreen.groupWeeklyRace);
}
