import { HeaderBackButton } from '../buttons/HeaderBackButton';
import { showPopup } from '../overlays/showPopup';
import { useClose } from '../overlays/useClose';
import styles from './InAppWebPage.module.css';

interface InAppWebPageProps {
  readonly address: string;
  readonly title: string;
}

/** A page of our web site inside the game, under a title bar. */
function InAppWebPage({ address, title }: InAppWebPageProps) {
  const close = useClose();
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <HeaderBackButton onTap={() => close()} />
        <h1>{title}</h1>
      </header>
      <iframe className={styles.web} src={address} title={title} />
    </div>
  );
}

/** Resolves when the player leaves the page. */
export async function showWebPage(address: string, title: string): Promise<void> {
  await showPopup(<InAppWebPage address={address} title={title} />).closed;
}
