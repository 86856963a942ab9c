import { canvasPrice } from '../../../data/groups/canvasRules';
import type { GroupSlot } from '../../../records/groups/GroupSlot';
import { useBloc } from '../../../state/useBloc';
import { DepthButton } from '../../../ui/buttons/DepthButton';
import { SoundButton } from '../../../ui/buttons/SoundButton';
import { PriceTag } from '../../../ui/coins/PriceTag';
import { picture } from '../../../ui/pictures/picture';
import { acceptGroupInvite, declineGroupInvite } from '../../membership/groupInviteDialog';
import styles from './CanvasActionBar.module.css';
import { type CanvasStatus, statusLooks } from './canvasStatus';
import type { GroupHomeBloc } from './GroupHomeBloc';
import { useCanBuy } from './useCanBuy';
import { useCanvasStatuses } from './useCanvasStatuses';

interface CanvasActionBarProps {
  readonly bloc: GroupHomeBloc;
  readonly isMember: boolean;
  readonly onBuy: () => unknown;
}

/** An icon for each canvas, and the button for the canvas in the middle. */
export function CanvasActionBar({ bloc, isMember, onBuy }: CanvasActionBarProps) {
  const canvases = useBloc(bloc, (state) => state.canvases) ?? [];
  const index = useBloc(bloc, (state) => state.index);
  const isCoached = useBloc(bloc, (state) => state.isCoached);
  const canBuy = useCanBuy(bloc);
  const known = useCanvasStatuses(canvases);
  const statuses: readonly CanvasStatus[] = canBuy ? [...known, 'buy'] : known;
  const place = Math.min(index, statuses.length - 1);
  return (
    <div className={styles.bar}>
      <div className={styles.marks}>
        {statuses.map((status, at) => (
          <Mark
            key={canvases[at]?.id ?? 'buy'}
            status={status}
            number={at + 1}
            isCurrent={at === place}
            onTap={() => bloc.turns.next({ index: at, isSmooth: true })}
          />
        ))}
      </div>
      {isMember ? (
        <ActionButton
          status={statuses[place] ?? 'wait'}
          slot={canvases[place]}
          isPointedOut={isCoached}
          onPlay={(slot) => bloc.add({ type: 'PlaySlotEvent', slot })}
          onBuy={onBuy}
        />
      ) : (
        <InvitationButtons bloc={bloc} />
      )}
    </div>
  );
}

interface MarkProps {
  readonly status: CanvasStatus;
  readonly number: number;
  readonly isCurrent: boolean;
  readonly onTap: () => void;
}

function Mark({ status, number, isCurrent, onTap }: MarkProps) {
  const { mark, icon } = statusLooks[status];
  return (
    <SoundButton
      className={styles.mark}
      label={`Canvas ${number}: ${mark}`}
      pressed={isCurrent}
      onTap={onTap}
    >
      <span data-current={isCurrent || undefined}>
        <img src={picture(icon)} alt="" />
        {isCurrent && mark}
      </span>
    </SoundButton>
  );
}

interface ActionButtonProps {
  readonly status: CanvasStatus;
  readonly slot: GroupSlot | undefined;
  /** Highlights the button for new players. */
  readonly isPointedOut: boolean;
  readonly onPlay: (slot: GroupSlot) => void;
  readonly onBuy: () => unknown;
}

function ActionButton({ status, slot, isPointedOut, onPlay, onBuy }: ActionButtonProps) {
  const { action, isIdle } = statusLooks[status];
  const isCalling = isPointedOut && (status === 'guess' || status === 'draw');
  return (
    <DepthButton
      label={action}
      width={262}
      height={47}
      fontSize={22}
      disabled={isIdle}
      className={isCalling ? styles.calling : ''}
      onTap={() => (status === 'buy' ? onBuy() : slot && onPlay(slot))}
    >
      {status === 'buy' && <PriceTag coins={canvasPrice} />}
    </DepthButton>
  );
}

/** Buttons for guests to accept or decline the invitation. */
function InvitationButtons({ bloc }: { bloc: GroupHomeBloc }) {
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
