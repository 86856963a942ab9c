import { useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import { NoticePopup } from '../../ui/overlays/NoticePopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { picture } from '../../ui/pictures/picture';
import styles from './usePlayGuard.module.css';

type Played = 'drawing' | 'guessing';

const texts: Readonly<Record<Played, readonly [title: string, message: string]>> = {
  drawing: ['Drawing in progress!', 'Send your drawing before starting\n a new guess'],
  guessing: ['Guessing in progress!', 'Finish your ongoing guess before\nstaring a new one'],
};

/**
 * Prevents another turn from opening before this one is over, since the group is waiting for it. `about` is the id of
 * the canvas or drawing.
 */
export function usePlayGuard(played: Played, about: string, isOver = false): void {
  useUnfinishedTurn(about, isOver, ({ stay }) => showTurnInProgress(played, stay));
}

function showTurnInProgress(played: Played, onContinue: () => void): void {
  const [title, message] = texts[played];
  showPopup((popup) => (
    <NoticePopup
      topView={<img className={styles.sign} src={picture('popup_error')} alt="" />}
      text={title}
      message={<p className={styles.message}>{message}</p>}
      buttonLabel="CONTINUE"
      onButton={onContinue}
      showCloseButton
      onClose={() => popup.close()}
    />
  ));
}
