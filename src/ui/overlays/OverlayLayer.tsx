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
  // Deferred like pages, so that React builds a large popup in short pieces.
  const entries = useDeferredValue(latest);
  const isLate = openPopups(latest, page) !== openPopups(entries, page);
  return (
    <>
      {entries
        .filter((entry) => entry.page === page)
        .map((entry) => (
          <OverlayFrame key={entry.key} entry={entry} />
        ))}
      {/* Takes the taps that come before a popup has opened or closed on the screen. */}
      {isLate && <div className={styles.shield} />}
    </>
  );
}

/** Tells which popups and sheets of a page wait for the player. */
const openPopups = (entries: readonly OverlayEntry[], page: number | undefined): string =>
  entries
    .filter((entry) => entry.page === page && entry.back !== 'pass' && !entry.leaving)
    .map(({ key }) => key)
    .join();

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
