import type { ReactNode } from 'react';
import { HeaderBackButton } from '../buttons/HeaderBackButton';
import { showPopup } from '../overlays/showPopup';
import { useClose } from '../overlays/useClose';
import styles from './InAppWebPage.module.css';

interface InAppWebPageProps {
  readonly address: string;
  readonly title: string;
  /** Stays below the page. */
  readonly foot?: ReactNode;
}

/** A page of our web site inside the game, under a title bar. */
function InAppWebPage({ address, title, foot }: InAppWebPageProps) {
  const close = useClose();
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <HeaderBackButton onTap={() => close()} />
        <h1>{title}</h1>
      </header>
      <iframe className={styles.web} src={address} title={title} />
      {foot}
    </div>
  );
}

/** Resolves when the player leaves the page. */
export async function showWebPage(address: string, title: string, foot?: ReactNode): Promise<void> {
  await showPopup(<InAppWebPage address={address} title={title} foot={foot} />).closed;
}
