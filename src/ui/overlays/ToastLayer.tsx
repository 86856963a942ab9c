import { type CSSProperties, useEffect, useRef } from 'react';
import { listen } from '../../state/listen';
import { useStream } from '../../state/useBloc';
import { appNavigator } from '../navigation/Navigator';
import { keyboardHeight } from '../useKeyboardHeight';
import { pagesAreCovered } from './overlays';
import styles from './ToastLayer.module.css';
import { shownToast, sinkingFrom, sinkToast, type ToastOptions } from './toasts';

/**
 * Closes a toast when it is touched. The touch reaches what lies below, too, so that a toast never blocks a button.
 */
function useTouchToSink(key: number | undefined) {
  const pill = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = pill.current;
    if (key === undefined || !element) return;
    const touch = ({ clientX: x, clientY: y }: PointerEvent) => {
      const { left, top, right, bottom } = element.getBoundingClientRect();
      const [motion] = element.getAnimations();
      if (!motion || x < left || x > right || y < top || y > bottom) return;
      if (Number(motion.currentTime) >= sinkingFrom) return;
      motion.currentTime = sinkingFrom;
      sinkToast();
    };
    return listen(window, { pointerdown: touch }, { capture: true });
  }, [key]);
  return pill;
}

export function ToastLayer() {
  const toast = useStream(shownToast, undefined);
  const pill = useTouchToSink(toast?.key);
  const isHomeCovered = useStream(pagesAreCovered, false);
  // A toast stays while pages change.
  const page = useStream(appNavigator.stack, appNavigator.stack.value).at(-1);
  return (
    <div
      className={styles.layer}
      role="status"
      // A keyboard would cover the toast at its usual place near the lower edge.
      data-centred={(toast && keyboardHeight() > 0) || undefined}
      data-over-tabs={(toast && !isHomeCovered && page?.name === '/home') || undefined}
    >
      {toast && (
        <div
          key={toast.key}
          ref={pill}
          className={styles.toast}
          data-done={toast.isDone}
          data-news={toast.isNews}
          style={{ '--face': toast.background, color: toast.textColor } as CSSProperties}
        >
          {toast.icon ?? signOf(toast)}
          <span>{toast.message}</span>
        </div>
      )}
    </div>
  );
}

function signOf({ isDone, isNews, background }: ToastOptions) {
  if (isDone) return <DoneSign />;
  if (isNews) return <NewsSign />;
  return !background && <TroubleSign />;
}

// Inline SVG, since images can't be loaded while offline.

const TroubleSign = () => (
  <svg className={styles.sign} viewBox="0 0 38 38" aria-hidden>
    <path className={styles.rim} d="M19 7 32 30H6Z" />
    <path d="M19 7 32 30H6Z" fill="#ffc72e" stroke="#ffc72e" strokeLinejoin="round" strokeWidth="4" />
    <path d="M19 14v8m0 5v.1" stroke="#5a2b12" strokeLinecap="round" strokeWidth="4" />
  </svg>
);

const DoneSign = () => (
  <svg className={styles.sign} viewBox="0 0 38 38" aria-hidden>
    <circle className={styles.rim} cx="19" cy="19" r="12" />
    <circle cx="19" cy="19" r="14" fill="#4fc123" />
    <path
      d="m12 19.5 5 5L26 14"
      stroke="#fff"
      strokeLinecap="round"
      strokeLinejoin="round"
      strokeWidth="4.5"
    />
  </svg>
);

const NewsSign = () => (
  <svg className={styles.sign} viewBox="0 0 38 38" aria-hidden>
    <circle className={styles.rim} cx="19" cy="19" r="12" />
    <circle cx="19" cy="19" r="14" fill="#32c5ff" />
    <path d="M19 18v8m0-14.5v.1" stroke="#fff" strokeLinecap="round" strokeWidth="4.5" />
  </svg>
);
