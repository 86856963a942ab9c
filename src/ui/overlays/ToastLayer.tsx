import { useEffect, useRef } from 'react';
import { useStream } from '../../state/useBloc';
import { appNavigator } from '../navigation/Navigator';
import styles from './ToastLayer.module.css';
import { shownToast, sinkingFrom, sinkToast } from './toasts';

/** The keyboard covers the lower part of the screen, where toasts usually stand. */
function keyboardIsOpen(): boolean {
  return window.visualViewport !== null && window.visualViewport.height < window.innerHeight * 0.75;
}

/** A tap or a flick on a toast sends it away. What lies below gets it too, so that a toast is never in the way. */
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
    window.addEventListener('pointerdown', touch, true);
    return () => window.removeEventListener('pointerdown', touch, true);
  }, [key]);
  return pill;
}

export function ToastLayer() {
  const toast = useStream(shownToast, undefined);
  const pill = useTouchToSink(toast?.key);
  return (
    <div
      className={styles.layer}
      role="status"
      data-centred={(toast && keyboardIsOpen()) || undefined}
      data-over-tabs={(toast && appNavigator.isOnTop('/home')) || undefined}
    >
      {toast && (
        <div
          key={toast.key}
          ref={pill}
          className={styles.toast}
          style={{ background: toast.background, color: toast.textColor }}
        >
          {toast.icon}
          <span>{toast.message}</span>
        </div>
      )}
    </div>
  );
}
