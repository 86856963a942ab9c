import type { ReactNode } from 'react';
import headerStyles from '../games/GameHeader.module.css';
import { PenciloAvatar } from '../profile/SpecialAvatars';
import { openFtue } from '../services/account/accountNavigation';
import { HeaderBackButton } from '../ui/buttons/HeaderBackButton';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { useBackHandler } from '../ui/navigation/pageHooks';
import styles from './PracticePage.module.css';

/** A screen of the practice game. Going back restarts the tutorial. */
export function PracticePage({ children }: { readonly children: ReactNode }) {
  useRestartOnBack();
  return (
    <ScreenBackground className={styles.page}>
      <header className={headerStyles.header}>
        <HeaderBackButton onTap={openFtue} />
        <PenciloAvatar size={40} />
        <div className={headerStyles.who}>
          <div className={headerStyles.name}>Pencilo</div>
          <div className={headerStyles.subtitle}>Your First Game</div>
        </div>
      </header>
      {children}
    </ScreenBackground>
  );
}

export function useRestartOnBack(): void {
  useBackHandler(() => {
    void openFtue();
    return true;
  });
}
