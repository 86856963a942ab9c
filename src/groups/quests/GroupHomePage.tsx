import type { PageProps } from '../../ui/navigation/Navigator';
import { GroupHome } from '../play/home/GroupHome';
import { GroupGoalTiles } from './GroupGoalTiles';

/** A group's canvases, with what it plays for. */
export default function GroupHomePage({ args: [group] }: PageProps<'/groupHomeScreen'>) {
  return <GroupHome group={group} goals={(place) => <GroupGoalTiles {...place} />} />;
}
