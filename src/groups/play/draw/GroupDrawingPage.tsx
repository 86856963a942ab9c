import { GroupChatButton } from '../../../chat/GroupChatButton';
import { askToQuitDrawing } from '../../../drawScreen/askToQuitDrawing';
import { DrawScreenBody, drawScreenPage } from '../../../drawScreen/DrawScreenBody';
import { SentOverlay } from '../../../drawScreen/SentOverlay';
import { useSendFailure } from '../../../drawScreen/useSendFailure';
import { GroupHeader } from '../../../profile/GroupHeader';
import type { Group } from '../../../records/groups/Group';
import { usePreparedEnd } from '../../../rounds/usePreparedEnd';
import { DrawingAdBanner } from '../../../services/ads/DrawingAdBanner';
import { openGroupHomeScreen } from '../../../services/groups/groupNavigation';
import { useBloc } from '../../../state/useBloc';
import { HeaderCoinBalance } from '../../../ui/coins/HeaderCoinBalance';
import { GroupBackground } from '../../../ui/frame/ScreenBackground';
import { BusyOverlay } from '../../../ui/loading/BusyOverlay';
import type { PageProps } from '../../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../../ui/navigation/pageHooks';
import { AppPopup } from '../../../ui/overlays/AppPopup';
import { PopupHere } from '../../../ui/overlays/PopupHere';
import { useGroup } from '../../membership/useGroup';
import { usePlayGuard } from '../usePlayGuard';
import { usePlayIn } from '../usePlayIn';
import { useTouches } from '../useTouches';
import { CanvasTurnOverlay } from './CanvasTurnOverlay';
import { GroupDraw } from './GroupDraw';
import { LostTurn } from './LostTurn';

/** States after sending. Leaving loses nothing then, and the player need not be told that the turn has ended. */
const sentStates: ReadonlySet<string> = new Set(['saving', 'finish', 'late']);

/** A member draws a word on one of the group's canvases. */
export default function GroupDrawingPage({ args: [first, key, word] }: PageProps<'/groupDrawingScreen'>) {
  const draw = useHolder(() => new GroupDraw(first, key, word));
  const group = useGroup(first);
  const { turn, round } = draw;
  const leave = () => askToQuitDrawing(round, () => turn.add({ type: 'GroupLeaveCanvasEvent' }));
  useBackHandler(() => {
    leave();
    return true;
  });
  useTouches(() => turn.touch());
  usePreparedEnd('drawing');
  return (
    <GroupBackground className={drawScreenPage}>
      <GroupHeader group={group} onBack={leave}>
        <GroupChatButton group={group} />
        {/* Leaves room for the tap area of the coins, which is larger than they are. */}
        <div style={{ marginLeft: 'calc(14 * var(--u))' }}>
          <HeaderCoinBalance />
        </div>
      </GroupHeader>
      <DrawScreenBody
        round={round}
        context={{ group_id: first.id, gameType: 'group' }}
        giveTime={() => turn.giveTime()}
        recipient={group.name}
        hasIntro={false}
        below={<DrawingAdBanner alsoForBeginners />}
      />
      <DrawOutcome draw={draw} group={group} />
      <CanvasTurnOverlay turn={turn} />
    </GroupBackground>
  );
}

interface DrawOutcomeProps {
  readonly draw: GroupDraw;
  readonly group: Group;
}

/** Covers the board when the drawing was sent or the turn has ended. */
function DrawOutcome({ draw, group }: DrawOutcomeProps) {
  const { round, turn } = draw;
  const state = useBloc(round);
  const isOut = useBloc(turn, ({ type }) => type === 'out');
  usePlayIn(turn.key.groupId);
  usePlayGuard('drawing', turn.key.slotId, sentStates.has(state.type));
  useSendFailure(round);
  const leave = () => openGroupHomeScreen(group);
  switch (state.type) {
    case 'saving':
      return <BusyOverlay text="Sending" />;
    case 'saveFailed':
      return null;
    case 'finish':
      return (
        <SentOverlay
          label="You sent a drawing to"
          recipient={group.name}
          drawing={state.drawing}
          image={state.picture}
          progress={state.progress}
          recipientFirst
          onOkay={leave}
        />
      );
    case 'late':
      return isOut ? null : (
        <PopupHere>
          <AppPopup
            title={state.isWished ? 'Saved' : 'Too late for this canvas'}
            message="You can find your drawing on your profile."
            image={state.isWished ? 'tick_icn' : 'popup_sad'}
            buttonLabel="OKAY"
            onButton={leave}
          />
        </PopupHere>
      );
    default:
      return <LostTurn turn={turn} round={round} />;
  }
}
