import { useContext, useEffect, useRef } from 'react';
import { useStream } from '../../state/useBloc';
import { inFrameAfter } from '../../state/waits';
import { PageKey } from '../navigation/pageHooks';
import { coverSiblings } from './coverSiblings';
import styles from './OverlayLayer.module.css';
import { CurrentOverlay, currentOverlays, type OverlayEntry, overlayEntries } from './overlays';

const nextFrames = 50;

/** The popups and sheets of the page that it stands in; outside of pages, those above all pages. */
export function OverlayLayer() {
  const page = useContext(PageKey);
  const entries = useStream(overlayEntries, currentOverlays());
  return entries
    .filter((entry) => entry.page === page)
    .map((entry) => <OverlayFrame key={entry.key} entry={entry} />);
}

/** Unless something else has taken it by now. */
function giveFocusBack(popup: HTMLElement, before: Element | null): void {
  const now = document.activeElement;
  const isFree = !now || now === document.body || popup.contains(now);
  if (isFree && before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
}

function OverlayFrame({ entry }: { entry: OverlayEntry }) {
  const { overlay, content, barrier, dismissible, transition, back, leaving } = entry;
  const frame = useRef<HTMLDivElement>(null);
  const modal = back !== 'pass';

  useEffect(() => {
    if (!modal || leaving) return;
    const popup = frame.current!;
    const before = document.activeElement;
    let uncover = () => {};
    // Moving the focus works out the whole page: together with the popup's first frame it would hold both up.
    const cancel = inFrameAfter(nextFrames, () => {
      // First the focus: what holds it can't be hidden.
      if (!popup.contains(document.activeElement)) popup.focus({ preventScroll: true });
      uncover = coverSiblings(popup);
    });
    return () => {
      cancel();
      uncover();
      inFrameAfter(nextFrames, () => giveFocusBack(popup, before));
    };
  }, [modal, leaving]);

  return (
    <div
      ref={frame}
      className={styles.frame}
      data-transition={transition}
      data-leaving={leaving || undefined}
      data-passive={!modal || undefined}
      {...(modal && { role: 'dialog', 'aria-modal': true })}
      tabIndex={-1}
      inert={leaving}
    >
      {modal && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the back action does the same from a keyboard
        // biome-ignore lint/a11y/useKeyWithClickEvents: see above
        <div
          className={styles.barrier}
          style={{ background: barrier }}
          onClick={dismissible ? () => overlay.close() : undefined}
        />
      )}
      <CurrentOverlay value={overlay}>
        <div className={styles.content}>{content}</div>
      </CurrentOverlay>
    </div>
  );
}
