import { memo, useMemo, useRef } from 'react';
import { of } from 'rxjs';
import { useName } from '../../../chat/useNames';
import { groupGuessPoints } from '../../../data/groups/guessRules';
import { isGroupMember } from '../../../data/groups/membershipRules';
import { emptySlotGuessData, type GroupSlot } from '../../../records/groups/GroupSlot';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useBloc, useStream } from '../../../state/useBloc';
import { SoundButton } from '../../../ui/buttons/SoundButton';
import { picture } from '../../../ui/pictures/picture';
import { CanvasBody } from './CanvasBody';
import styles from './CanvasCard.module.css';
import { CardSwap } from './CardSwap';
import { type CanvasFace, faceLooks } from './canvasFaces';
import { canvasHint } from './canvasHints';
import { CardCoach } from './coach/CardCoach';
import type { GroupHomeBloc } from './GroupHomeBloc';
import { TurnAnnouncement } from './TurnAnnouncement';
import { useFaces } from './useFaces';

interface CanvasCardProps {
  readonly bloc: GroupHomeBloc;
  readonly slot: GroupSlot;
  readonly isCurrent: boolean;
  readonly onPlay: (slot: GroupSlot) => void;
}

function useGuesses({ id, groupId, turnDrawingKey }: GroupSlot, face: CanvasFace) {
  const key = face === 'guess' ? turnDrawingKey : '';
  const guesses = useMemo(
    () =>
      key
        ? service(GroupPlayService).watchSlotGuessData({ id: key, groupId, slotId: id })
        : of(emptySlotGuessData),
    [key, groupId, id],
  );
  return useStream(guesses, emptySlotGuessData);
}

/** What it was before it became this. */
function useBefore(face: CanvasFace): CanvasFace | undefined {
  const faces = useRef<{ now: CanvasFace; before?: CanvasFace }>({ now: face });
  if (faces.current.now !== face) faces.current = { now: face, before: faces.current.now };
  return faces.current.before;
}

/** One canvas: what it holds, and below it what it waits for. Others may move without it. */
export const CanvasCard = memo(function CanvasCard({ bloc, slot, isCurrent, onPlay }: CanvasCardProps) {
  const group = useBloc(bloc, (state) => state.group);
  const isAdded = useBloc(bloc, (state) => state.added.has(slot.id));
  const isCoached = useBloc(bloc, (state) => state.isCoached);
  const face = useFaces([slot])[0]!;
  const before = useBefore(face);
  const guesses = useGuesses(slot, face);
  const name = useName(slot.turn);
  const isMember = isGroupMember(group, service(OwnPlayer).playerId);
  const hasAdvice = isCurrent && isCoached && isMember;
  const hint = canvasHint({ slot, face, group, isMember, name, guesses });
  return (
    <SoundButton className={styles.canvas} disabled={faceLooks[face].isIdle} onTap={() => onPlay(slot)}>
      <span data-only-heard>{faceLooks[face].mark}: </span>
      <CardSwap cue={`${face} ${slot.turn} ${slot.turnDrawingKey}`} isAnimated={isCurrent}>
        <CanvasBody
          slot={slot}
          face={face}
          name={name}
          points={groupGuessPoints(guesses, true)}
          isCoached={hasAdvice}
          isNew={isAdded && isCurrent}
          onSeen={() => bloc.add({ type: 'CanvasSeenEvent', slotId: slot.id })}
        />
      </CardSwap>
      {hasAdvice && <CardCoach key={face} face={face} before={before} name={name} />}
      {isCurrent && face === 'wait' && before && (
        <TurnAnnouncement key={slot.turn} artistId={slot.turn} name={name} hasGuessed={before === 'guess'} />
      )}
      {hint.text && (
        <span className={styles.hint} data-urgent={hint.isUrgent || undefined}>
          {hint.text}
        </span>
      )}
    </SoundButton>
  );
});

/** The place for one more canvas. */
export function BuyCanvasCard({ onTap }: { readonly onTap: () => unknown }) {
  return (
    <SoundButton
      className={`${styles.canvas} ${styles.buy}`}
      label="Add a canvas for 20 drawings"
      onTap={onTap}
    >
      <svg viewBox="0 0 332 345" aria-hidden="true">
        <rect x="9" y="9" width="314" height="327" rx="14" />
      </svg>
      <span className={styles.more}>
        <img src={picture('groups/group_card_add_icn')} alt="" />
        <b>20</b>
      </span>
    </SoundButton>
  );
}
