import { type Goal, isQuest } from '../../data/groups/goalRules';
import type { Group } from '../../records/groups/Group';
import type { Quest, WeeklyRace } from '../../records/groups/Quest';
import { UiScreen } from '../../records/tracking';
import { appNavigator } from '../../ui/navigation/Navigator';
import { trackViewGroupScreen } from './trackViewGroupScreen';

declare module '../../ui/navigation/Navigator' {
  interface Routes {
    /** Pages follow the live quest or race, beginning with the one given here. */
    '/groupQuest': [group: Group, quest: Quest];
    '/weeklyRace': [group: Group, race: WeeklyRace];
    /** All rewards of the player's groups that wait to be collected. */
    '/rewards': [];
  }
}

export function openGoal(group: Group, goal: Goal, from: UiScreen = UiScreen.groupHome): void {
  if (isQuest(goal)) void appNavigator.push('/groupQuest', [group, goal]);
  else void appNavigator.push('/weeklyRace', [group, goal]);
  trackViewGroupScreen(group, from, isQuest(goal) ? UiScreen.groupQuest : UiScreen.groupWeeklyRace);
}
