import { useStream } from '../../state/useBloc';
import { appNavigator } from '../navigation/Navigator';
import styles from './ToastLayer.module.css';
import { shownToast } from './toasts';

/** The keyboard covers the lower part of the screen, where toasts usually stand. */
function keyboardIsOpen(): boolean {
  return window.visualViewport !== null && window.visualViewport.height < window.innerHeight * 0.75;
}

export function ToastLayer() {
  const toast = useStream(shownToast, undefined);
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
