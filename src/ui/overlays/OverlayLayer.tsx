import { useContext, useEffect, useRef } from 'react';
import { useStream } from '../../state/useBloc';
import { delayed } from '../delay';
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

function OverlayFrame({ entry }: { entry: OverlayEntry }) {
  const { overlay, content, barrier, dismissible, transition, back, leaving } = entry;
  const frame = useRef<HTMLDivElement>(null);
  const modal = back !== 'pass';

  useEffect(() => {
    if (!modal || leaving) return;
    const before = document.activeElement;
    let uncover = () => {};
    // Together with the first frame of the popup this would hold both up.
    const cancel = delayed(nextFrames, () => {
      if (!frame.current) return;
      uncover = coverSiblings(frame.current);
      if (!frame.current.contains(document.activeElement)) frame.current.focus({ preventScroll: true });
    });
    return () => {
      cancel();
      uncover();
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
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
