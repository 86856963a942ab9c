import { memo, useMemo, useRef } from 'react';
import { of } from 'rxjs';
import { useName } from '../../../chat/useNames';
import { drawingEnd } from '../../../data/groups/canvasRules';
import { groupGuessPoints } from '../../../data/groups/guessRules';
import { isGroupMember } from '../../../data/groups/membershipRules';
import { emptySlotGuessData, type GroupSlot } from '../../../records/groups/GroupSlot';
import { FtueProgressService, FtueStep } from '../../../registry/contracts/FtueProgressService';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useBloc, useStream } from '../../../state/useBloc';
import { SoundButton } from '../../../ui/buttons/SoundButton';
import { picture } from '../../../ui/pictures/picture';
import { useCountdown } from '../../../ui/useCountdown';
import { CanvasBody } from './CanvasBody';
import styles from './CanvasCard.module.css';
import { CardSwap } from './CardSwap';
import { canvasHint, isExpiring } from './canvasHints';
import { type CanvasStatus, statusLooks } from './canvasStatus';
import { CardCoach } from './coach/CardCoach';
import type { GroupHomeBloc } from './GroupHomeBloc';
import { TurnAnnouncement } from './TurnAnnouncement';
import { useCanvasStatuses } from './useCanvasStatuses';

interface CanvasCardProps {
  readonly bloc: GroupHomeBloc;
  readonly slot: GroupSlot;
  readonly isCurrent: boolean;
  readonly onPlay: (slot: GroupSlot) => void;
}

function useGuesses({ id, groupId, turnDrawingKey }: GroupSlot, status: CanvasStatus) {
  const key = status === 'guess' ? turnDrawingKey : '';
  const guesses = useMemo(
    () =>
      key
        ? service(GroupPlayService).watchSlotGuessData({ id: key, groupId, slotId: id })
        : of(emptySlotGuessData),
    [key, groupId, id],
  );
  return useStream(guesses, emptySlotGuessData);
}

/**
 * Returns the status before the present one, if that has changed while the page was open. A covered page misses some of
 * the changes, so the number of guesses tells whether a turn was won by one.
 */
function useBefore(status: CanvasStatus, slot: GroupSlot): 'draw' | 'guess' | undefined {
  const latest = useRef<{ status: CanvasStatus; slot: GroupSlot; before?: 'draw' | 'guess' }>({
    status,
    slot,
  });
  const { current: old } = latest;
  if (old.status !== status || old.slot.turn !== slot.turn) {
    latest.current = { status, slot, before: slot.guessCount > old.slot.guessCount ? 'guess' : 'draw' };
  }
  return latest.current.before;
}

/** Returns true if a hint for new players explains this canvas. Only the one in the middle has it. */
function useHasAdvice(bloc: GroupHomeBloc, isCurrent: boolean): boolean {
  const { playerId } = service(OwnPlayer);
  return useBloc(bloc, ({ isCoached, group }) => isCurrent && isCoached && isGroupMember(group, playerId));
}

/**
 * A canvas with its content, and a hint at its lower edge. Memoized, so that it doesn't render when another canvas
 * changes.
 */
export const CanvasCard = memo(function CanvasCard({ bloc, slot, isCurrent, onPlay }: CanvasCardProps) {
  const group = useBloc(bloc, (state) => state.group);
  const isAdded = useBloc(bloc, (state) => state.added.has(slot.id));
  const status = useCanvasStatuses([slot])[0]!;
  const before = useBefore(status, slot);
  const guesses = useGuesses(slot, status);
  const name = useName(slot.turn);
  const isMember = isGroupMember(group, service(OwnPlayer).playerId);
  const hasAdvice = useHasAdvice(bloc, isCurrent);
  const isLate = useCountdown(drawingEnd(slot), isExpiring);
  const hint = canvasHint({ status, group, isMember, name, guesses, isLate });
  return (
    <SoundButton className={styles.canvas} disabled={statusLooks[status].isIdle} onTap={() => onPlay(slot)}>
      <span data-only-heard>{statusLooks[status].mark}: </span>
      <CardSwap cue={`${status} ${slot.turn} ${slot.turnDrawingKey}`} isAnimated={isCurrent}>
        <CanvasBody
          slot={slot}
          status={status}
          name={name}
          points={groupGuessPoints(guesses, true)}
          isCoached={hasAdvice}
          isNew={isAdded && isCurrent}
          onSeen={() => bloc.add({ type: 'CanvasSeenEvent', slotId: slot.id })}
        />
      </CardSwap>
      {status === 'wait' && before && (
        <TurnAnnouncement
          key={slot.turn}
          isCurrent={isCurrent}
          artistId={slot.turn}
          name={name}
          hasGuessed={before === 'guess'}
        />
      )}
      <span className={styles.foot}>
        {hasAdvice && <CardCoach key={status} status={status} before={before} name={name} />}
        {hint.text && (
          <span className={styles.hint} data-urgent={hint.isUrgent || undefined}>
            <span>
              {hint.text}
              {hint.name && <bdi data-group={status === 'sent' || undefined}>{hint.name}</bdi>}
              {hint.rest}
            </span>
          </span>
        )}
      </span>
    </SoundButton>
  );
});

interface BuyCanvasCardProps {
  readonly bloc: GroupHomeBloc;
  readonly isCurrent: boolean;
  readonly onTap: () => unknown;
}

/** The last place of the row, where the player can buy another canvas. */
export function BuyCanvasCard({ bloc, isCurrent, onTap }: BuyCanvasCardProps) {
  const isExplained = service(FtueProgressService).doneSteps.includes(FtueStep.groupCanvasFtue);
  const hasAdvice = useHasAdvice(bloc, isCurrent) && !isExplained;
  return (
    <SoundButton
      className={`${styles.canvas} ${styles.buy}`}
      label="Add a canvas for 20 drawings"
      onTap={onTap}
    >
      <svg viewBox="0 0 332 345" aria-hidden="true">
        <rect x="9" y="9" width="314" height="327" rx="14" />
      </svg>
      <span className={styles.more} data-raised={hasAdvice || undefined}>
        <img src={picture('groups/group_card_add_icn')} alt="" />
        <b>20</b>
      </span>
      {hasAdvice && (
        <span className={styles.foot}>
          <CardCoach status="buy" before={undefined} name="" />
        </span>
      )}
    </SoundButton>
  );
}
