import { useContext, useEffect } from 'react';
import { InAppNotificationService } from '../../registry/contracts/InAppNotificationService';
import { service } from '../../registry/services';
import { appNavigator } from '../../ui/navigation/Navigator';
import { PageKey } from '../../ui/navigation/pageHooks';
import { NoticePopup } from '../../ui/overlays/NoticePopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { picture } from '../../ui/pictures/picture';
import styles from './usePlayGuard.module.css';

type Played = 'drawing' | 'guessing';

const texts: Readonly<Record<Played, readonly [title: string, message: string]>> = {
  drawing: ['Drawing in progress!', 'Send your drawing before starting\n a new guess'],
  guessing: ['Guessing in progress!', 'Finish your ongoing guess before\nstaring a new one'],
};

/** While this page is open, here or below others, banners don't lead away from it. */
export function usePlayGuard(played: Played, isOver = false): void {
  const page = useContext(PageKey);
  useEffect(() => {
    if (isOver) return;
    return service(InAppNotificationService).guardNavigation(() => {
      service(InAppNotificationService).dismissBanner();
      showTurnInProgress(played, () => appNavigator.popUntil(({ key }) => key === page));
      return true;
    });
  }, [page, played, isOver]);
}

function showTurnInProgress(played: Played, onContinue: () => void): void {
  const [title, message] = texts[played];
  showPopup(
    <NoticePopup
      topView={<img className={styles.sign} src={picture('popup_error')} alt="" />}
      text={title}
      message={<p className={styles.message}>{message}</p>}
      buttonLabel="CONTINUE"
      onButton={onContinue}
    />,
  );
}
