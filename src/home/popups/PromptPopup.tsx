import type { CSSProperties, ReactNode } from 'react';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { PopupCloseButton } from '../../ui/buttons/PopupCloseButton';
import { useCloseAnd } from '../../ui/overlays/useClose';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { useKeyboardHeight } from '../../ui/useKeyboardHeight';
import styles from './PromptPopup.module.css';

interface PromptCardProps {
  readonly title: string;
  /** Gradient of the upper part. */
  readonly colors: readonly [string, string];
  readonly head: ReactNode;
  readonly children: ReactNode;
  readonly buttons: ReactNode;
}

/** A card with a colourful upper part and buttons below. */
export function PromptCard({ title, colors: [from, to], head, children, buttons }: PromptCardProps) {
  return (
    <div className={styles.page} style={{ paddingBottom: useKeyboardHeight() }}>
      <section className={styles.card}>
        <div className={styles.sky} style={{ '--from': from, '--to': to } as CSSProperties}>
          <h2>{title}</h2>
          {head}
        </div>
        <PopupCloseButton className={styles.close} />
        {children}
        <div className={styles.buttons}>{buttons}</div>
      </section>
    </div>
  );
}

interface PromptPopupProps extends Pick<PromptCardProps, 'title' | 'colors'> {
  readonly message: string;
  readonly image: PictureName;
  readonly primaryLabel: string;
  readonly onPrimary: () => unknown;
  readonly secondaryLabel?: string;
  readonly onSecondary?: () => unknown;
}

/** Asks the player for something. The close button calls neither action. */
export function PromptPopup({
  message,
  image,
  primaryLabel,
  onPrimary,
  secondaryLabel,
  onSecondary,
  ...card
}: PromptPopupProps) {
  const closeAnd = useCloseAnd();
  return (
    <PromptCard
      {...card}
      head={<img className={styles.picture} src={picture(image)} alt="" />}
      buttons={
        <>
          {secondaryLabel && (
            <DepthButton label={secondaryLabel} color="secondary" height={46} onTap={closeAnd(onSecondary)} />
          )}
          <DepthButton label={primaryLabel} height={46} onTap={closeAnd(onPrimary)} />
        </>
      }
    >
      <p>{message}</p>
    </PromptCard>
  );
}
