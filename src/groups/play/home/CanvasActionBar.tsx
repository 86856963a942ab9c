import { canvasPrice } from '../../../data/groups/canvasRules';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { useBloc } from '../../../state/useBloc';
import { DepthButton } from '../../../ui/buttons/DepthButton';
import { SoundButton } from '../../../ui/buttons/SoundButton';
import { PriceTag } from '../../../ui/coins/PriceTag';
import { picture } from '../../../ui/pictures/picture';
import { acceptGroupInvite, declineGroupInvite } from '../../membership/groupInviteDialog';
import styles from './CanvasActionBar.module.css';
import { type CanvasFace, faceLooks } from './canvasFaces';
import type { GroupHomeBloc } from './GroupHomeBloc';
import { useCanBuy } from './useCanBuy';
import { useFaces } from './useFaces';

interface CanvasActionBarProps {
  readonly bloc: GroupHomeBloc;
  readonly isMember: boolean;
  readonly onBuy: () => unknown;
}

/** A mark for each canvas, and the one thing to do with that in the middle. */
export function CanvasActionBar({ bloc, isMember, onBuy }: CanvasActionBarProps) {
  const canvases = useBloc(bloc, (state) => state.canvases) ?? [];
  const index = useBloc(bloc, (state) => state.index);
  const isCoached = useBloc(bloc, (state) => state.isCoached);
  const canBuy = useCanBuy(bloc);
  const known = useFaces(canvases);
  const faces: readonly CanvasFace[] = canBuy ? [...known, 'buy'] : known;
  const place = Math.min(index, faces.length - 1);
  return (
    <div className={styles.bar}>
      <div className={styles.marks}>
        {faces.map((face, at) => (
          <Mark
            key={canvases[at]?.id ?? 'buy'}
            face={face}
            isCurrent={at === place}
            onTap={() => bloc.turns.next({ index: at, isSmooth: true })}
          />
        ))}
      </div>
      {isMember ? (
        <ActionButton
          face={faces[place] ?? 'wait'}
          slot={canvases[place]}
          isPointedOut={isCoached}
          onPlay={(slot) => bloc.add({ type: 'PlaySlotEvent', slot })}
          onBuy={onBuy}
        />
      ) : (
        <GuestAnswers bloc={bloc} />
      )}
    </div>
  );
}

function Mark({ face, isCurrent, onTap }: { face: CanvasFace; isCurrent: boolean; onTap: () => void }) {
  const { mark, icon } = faceLooks[face];
  return (
    <SoundButton className={styles.mark} label={mark} pressed={isCurrent} onTap={onTap}>
      <span data-current={isCurrent || undefined}>
        <img src={picture(icon)} alt="" />
        {isCurrent && mark}
      </span>
    </SoundButton>
  );
}

interface ActionButtonProps {
  readonly face: CanvasFace;
  readonly slot: GroupSlot | undefined;
  /** Newcomers see where to tap. */
  readonly isPointedOut: boolean;
  readonly onPlay: (slot: GroupSlot) => void;
  readonly onBuy: () => unknown;
}

function ActionButton({ face, slot, isPointedOut, onPlay, onBuy }: ActionButtonProps) {
  const { action, isIdle } = faceLooks[face];
  const isCalling = isPointedOut && (face === 'guess' || face === 'draw');
  return (
    <DepthButton
      label={action}
      width={262}
      height={47}
      fontSize={22}
      disabled={isIdle}
      className={isCalling ? styles.calling : ''}
      onTap={() => (face === 'buy' ? onBuy() : slot && onPlay(slot))}
    >
      {face === 'buy' && <PriceTag coins={canvasPrice} />}
    </DepthButton>
  );
}

/** Whoever is invited decides here. */
function GuestAnswers({ bloc }: { bloc: GroupHomeBloc }) {
  const group = useBloc(bloc, (state) => state.group);
  return (
    <>
      <DepthButton
        label="ACCEPT"
        width={262}
        height={47}
        fontSize={22}
        onTap={() => acceptGroupInvite(group)}
      />
      <SoundButton className={styles.decline} onTap={() => declineGroupInvite(group)}>
        Decline
      </SoundButton>
    </>
  );
}
