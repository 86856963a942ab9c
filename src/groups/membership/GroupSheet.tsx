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
  /** Picture of the player or group, over the sheet's upper edge. */
  readonly picture: ReactNode;
  readonly title: ReactNode;
  readonly children: ReactNode;
}

/** Opens a sheet with actions for a member or a group. */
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

/** Closes the sheet first, since closing it afterwards would also close a question that the action has opened. */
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
