import { useContext, useDeferredValue, useState } from 'react';
import { useStream } from '../../state/useBloc';
import { PageKey } from '../navigation/pageHooks';
import styles from './OverlayLayer.module.css';
import { CurrentOverlay, currentOverlays, type OverlayEntry, overlayEntries } from './overlays';
import { useCover } from './useCover';

/** Renders the popups and sheets of the page that it is part of; outside of pages, those that lie above all pages. */
export function OverlayLayer() {
  const page = useContext(PageKey);
  const latest = useStream(overlayEntries, currentOverlays());
  // Deferred like pages, so that React builds a large popup in short pieces. They leave at once.
  const built = useDeferredValue(latest);
  const own = latest.filter((entry) => entry.page === page);
  const isBuilt = ({ key }: OverlayEntry) => built.some((entry) => entry.key === key);
  const isOpening = own.some((entry) => entry.back !== 'pass' && !entry.leaving && !isBuilt(entry));
  return (
    <>
      {own.filter(isBuilt).map((entry) => (
        <OverlayFrame key={entry.key} entry={entry} />
      ))}
      {/* Takes the taps that come before a popup is on the screen. */}
      {isOpening && <div className={styles.shield} />}
    </>
  );
}

function OverlayFrame({ entry }: { entry: OverlayEntry }) {
  const { overlay, content, barrier, dismissible, transition, back, leaving } = entry;
  const modal = back !== 'pass';
  const frame = useCover<HTMLDivElement>(modal && !leaving);
  // Closed before it was on the screen, so it needn't come up just to leave.
  const [isMissed] = useState(leaving);
  if (isMissed) return null;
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
