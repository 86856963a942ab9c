import type { ReactNode } from 'react';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { Chevron } from '../../ui/decorations/Chevron';
import { LongText } from '../../ui/frame/LongText';
import { openOverlay } from '../../ui/overlays/overlays';
import { useClose } from '../../ui/overlays/useClose';
import { type PictureName, picture as pictureOf } from '../../ui/pictures/picture';
import styles from './GroupSheet.module.css';
import list from './list.module.css';

interface GroupSheetProps {
  /** Over the upper edge: whom or what the sheet is about. */
  readonly picture: ReactNode;
  readonly title: ReactNode;
  readonly children: ReactNode;
}

/** What can be done with one member or one group, from the lower edge. */
export function showGroupSheet(props: GroupSheetProps): void {
  openOverlay(<GroupSheet {...props} />, {
    transition: 'sheet',
    barrier: 'rgb(0 0 0 / 0.7)',
    dismissible: true,
  });
}

function GroupSheet({ picture, title, children }: GroupSheetProps) {
  const close = useClose();
  return (
    <div className={styles.sheet}>
      <section>
        <div className={styles.picture}>{picture}</div>
        <h2>
          <LongText>{title}</LongText>
        </h2>
        {children}
      </section>
      <SoundButton className={styles.cancel} onTap={() => close()}>
        Cancel
      </SoundButton>
    </div>
  );
}

interface SheetRowProps {
  readonly label: string;
  readonly detail?: string;
  readonly icon?: PictureName;
  readonly isFinal?: boolean;
  readonly onTap: () => unknown;
}

/** Closes the sheet before its action begins, so that a question stays open. */
export function SheetRow({ label, detail, icon, isFinal, onTap }: SheetRowProps) {
  const close = useClose();
  return (
    <SoundButton
      className={styles.row}
      onTap={() => {
        close();
        return onTap();
      }}
    >
      {icon && <img src={pictureOf(icon)} alt="" />}
      <span data-final={isFinal || undefined}>
        {label}
        {detail && <small>{detail}</small>}
      </span>
      <Chevron className={list.chevron} />
    </SoundButton>
  );
}
