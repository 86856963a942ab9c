import type { PageProps } from '../../ui/navigation/Navigator';
import { GroupHome } from '../play/home/GroupHome';
import { GroupGoalTiles } from './GroupGoalTiles';

/** The group's home: its canvases, quest and race. */
export default function GroupHomePage({ args: [group] }: PageProps<'/groupHomeScreen'>) {
  return <GroupHome group={group} goals={(place) => <GroupGoalTiles {...place} />} />;
}
