import { GroupAvatar } from '../../../profile/GroupAvatar';
import { type Word, wordRewardPoints } from '../../../records/Word';
import { GroupBackground } from '../../../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../../../ui/navigation/Navigator';
import { useHolder } from '../../../ui/navigation/pageHooks';
import { AmountLabel } from '../../../words/choice/AmountLabel';
import { WordSelectionBloc } from '../../../words/choice/WordSelectionBloc';
import { WordSelectionScreen } from '../../../words/choice/WordSelectionScreen';
import { useGroup } from '../../membership/useGroup';
import { CanvasTurn } from '../draw/CanvasTurn';
import { CanvasTurnOverlay } from '../draw/CanvasTurnOverlay';
import { LostTurn } from '../draw/LostTurn';
import { usePlayGuard } from '../usePlayGuard';
import { useTouches } from '../useTouches';
import { GroupWords } from './GroupWords';

const pointsOf = (word: Word) => <AmountLabel amount={wordRewardPoints(word)} of="points" />;

/** Word selection for a member who has claimed a canvas. */
export default function GroupWordSelectionPage({ args: [first, key] }: PageProps<'/groupWordSelection'>) {
  const group = useGroup(first);
  const turn = useHolder(() => new CanvasTurn(first, key));
  const bloc = useHolder(() => {
    const draw = (word: Word) => void appNavigator.replace('/groupDrawingScreen', [group, turn.key, word]);
    return new WordSelectionBloc(new GroupWords(group, draw));
  });
  useTouches(() => turn.touch());
  usePlayGuard('drawing', key.slotId);
  return (
    <WordSelectionScreen
      bloc={bloc}
      rewardOf={pointsOf}
      onLeave={() => turn.add({ type: 'GroupLeaveCanvasEvent' })}
      companion={<GroupAvatar groupId={group.id} size={54} />}
      ground={GroupBackground}
    >
      <LostTurn turn={turn} />
      <CanvasTurnOverlay turn={turn} />
    </WordSelectionScreen>
  );
}
