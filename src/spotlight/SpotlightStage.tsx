import { useRef } from 'react';
import type { SpotlightEntry } from '../records/SpotlightEntry';
import { useBloc } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { DrawingThumb } from '../ui/pictures/DrawingThumb';
import { isReaction, reactionPicture } from '../ui/pictures/reactionPicture';
import { ReactionBurst } from './ReactionBurst';
import type { SpotlightBloc } from './SpotlightBloc';
import styles from './SpotlightStage.module.css';

/** Longer than that is no tap: the finger holds the page. */
const maxTap = 300;

interface SpotlightStageProps {
  readonly bloc: SpotlightBloc;
  /** What a tap on the reactions opens. */
  readonly onOpenViews?: () => unknown;
}

/** The drawing: its left third leads back, its right third on, a finger on it holds it. */
export function SpotlightStage({ bloc, onOpenViews }: SpotlightStageProps) {
  const { items = [], index, reaction } = useBloc(bloc);
  const touchedAt = useRef(0);
  const hold = (isOn: boolean) => bloc.add({ type: 'HoldPage', why: 'finger', isOn });
  const step = (by: 1 | -1) => (event: React.MouseEvent) => {
    // From a keyboard there is no touch.
    if (event.detail > 0 && performance.now() - touchedAt.current > maxTap) return;
    bloc.add({ type: 'StepSpotlightPage', by });
  };
  return (
    <div className={styles.stage}>
      {/* The next one is fetched ahead. */}
      {items.slice(index, index + 2).map(({ id, entry }, place) => (
        <div key={id} className={styles.drawing} data-next={place > 0 || undefined} aria-hidden={place > 0}>
          <DrawingThumb drawingKey={entry.drawingId} label="Drawing" />
        </div>
      ))}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a held finger only lets the page stand */}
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

/** What players felt: each reaction once, and how many there are. */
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
