import { useEffect, useRef, useState } from 'react';
import type { SpotlightEntry } from '../records/SpotlightEntry';
import { useBloc } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import { isReaction, reactionPicture } from '../ui/pictures/reactionPicture';
import { ReactionBurst } from './ReactionBurst';
import type { SpotlightBloc } from './SpotlightBloc';
import styles from './SpotlightStage.module.css';

/** Milliseconds. A longer touch pauses the page and is no tap. */
const maxTapTime = 300;

interface SpotlightStageProps {
  readonly bloc: SpotlightBloc;
  /** Called when the player taps the reactions. */
  readonly onOpenViews?: () => unknown;
}

/**
 * Shows the drawing. A tap on its left third goes back, on its right third forward; a held finger pauses the page.
 */
export function SpotlightStage({ bloc, onOpenViews }: SpotlightStageProps) {
  const { items = [], index, reaction } = useBloc(bloc);
  const [settled, setSettled] = useState<ReadonlySet<string>>(new Set());
  const current = items[index]?.id;
  const isWaiting = current !== undefined && !settled.has(current);
  // The time of a drawing starts when it can be seen.
  useEffect(() => bloc.add({ type: 'HoldPage', why: 'picture', isOn: isWaiting }), [bloc, isWaiting]);
  const touchedAt = useRef(0);
  const hold = (isOn: boolean) => bloc.add({ type: 'HoldPage', why: 'finger', isOn });
  const step = (by: 1 | -1) => (event: React.MouseEvent) => {
    // Clicks from a keyboard have no touch before them.
    if (event.detail > 0 && performance.now() - touchedAt.current > maxTapTime) return;
    bloc.add({ type: 'StepSpotlightPage', by });
  };
  return (
    <div className={styles.stage}>
      {/* The next drawing is loaded ahead. */}
      {items.slice(index, index + 2).map(({ id, entry }, place) => (
        <div key={id} className={styles.drawing} data-next={place > 0 || undefined} aria-hidden={place > 0}>
          <DrawingThumb
            drawingKey={entry.drawingId}
            label="Drawing"
            onSettled={() => setSettled((before) => new Set(before).add(id))}
          />
        </div>
      ))}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a held finger only pauses the page */}
      <div
        className={styles.touches}
        onPointerDown={() => {
          touchedAt.current = performance.now();
          hold(true);
        }}
        onPointerUp={() => hold(false)}
        onPointerCancel={() => hold(false)}
        onPointerLeave={() => hold(false)}
        onContextMenu={(event) => event.preventDefault()}
      >
        <button type="button" aria-label="Previous drawing" onClick={step(-1)} />
        <button type="button" aria-label="Next drawing" onClick={step(1)} />
      </div>
      {items[index] && <ReactionSummary entry={items[index].entry} onTap={onOpenViews} />}
      {reaction && <ReactionBurst reaction={reaction} />}
    </div>
  );
}

interface ReactionSummaryProps {
  readonly entry: SpotlightEntry;
  readonly onTap?: () => unknown;
}

/** Shows each reaction that was given, and their total number. */
function ReactionSummary({ entry, onTap }: ReactionSummaryProps) {
  const given = Object.values(entry.viewers).filter(isReaction);
  if (given.length === 0) return null;
  const content = (
    <>
      {[...new Set(given)].map((reaction) => (
        <img key={reaction} src={reactionPicture(reaction)} alt={reaction} />
      ))}
      {given.length}
    </>
  );
  return onTap ? (
    <SoundButton className={styles.summary} onTap={onTap}>
      {content}
    </SoundButton>
  ) : (
    <div className={styles.summary}>{content}</div>
  );
}
