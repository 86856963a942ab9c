import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { listen } from '../../state/listen';
import { LoadingSpinner } from '../loading/LoadingSpinner';
import { showPopup } from '../overlays/showPopup';
import { useClose } from '../overlays/useClose';
import styles from './InAppWebPage.module.css';
import { PageHeader } from './PageHeader';

interface InAppWebPageProps {
  readonly address: string;
  readonly title: string;
  /** Called by the page's contact button. */
  readonly onContact?: () => unknown;
}

/** A page of the game's web site inside the game, under a title bar. */
function InAppWebPage({ address, title, onContact }: InAppWebPageProps) {
  const close = useClose();
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoaded, setLoaded] = useState(false);
  const [isOnline, setOnline] = useState(navigator.onLine);
  const message = useEffectEvent(({ source, data }: MessageEvent) => {
    if (source && source === frame.current?.contentWindow && data === 'contact') onContact?.();
  });
  useEffect(() => listen(window, { message, online: () => setOnline(true) }), []);
  return (
    <div className={styles.page}>
      <PageHeader title={title} onBack={() => close()} />
      <div className={styles.content}>
        {!isLoaded && <LoadingSpinner />}
        <iframe
          // A page that was opened without a connection is loaded again when there is one.
          key={String(isOnline)}
          ref={frame}
          className={styles.web}
          src={address}
          title={title}
          hidden={!isLoaded}
          onLoad={() => setLoaded(true)}
        />
      </div>
    </div>
  );
}

/** Resolves when the player leaves the page. */
export async function showWebPage(address: string, title: string, onContact?: () => unknown): Promise<void> {
  await showPopup(<InAppWebPage address={address} title={title} onContact={onContact} />).closed;
}
