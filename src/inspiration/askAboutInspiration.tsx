import type { InspirationAsset } from '../records/InspirationAsset';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import styles from './dialogs.module.css';
import { inspirationImageUrl } from './inspirationPicture';

export function askToRemoveInspiration(asset: InspirationAsset, onRemove: () => void): void {
  showPopup(
    <AppPopup
      title="Remove Inspiration?"
      message="You can add it again from the inspiration store later"
      topView={<FramedPicture asset={asset} />}
      height={240}
      buttonLabel="REMOVE"
      onButton={onRemove}
      secondaryLabel="CANCEL"
    />,
  );
}

export function askToReplaceInspiration(asset: InspirationAsset, onReplace: () => void): void {
  showPopup(
    <AppPopup
      title="Replace Inspiration?"
      message="This will also discard what you drew on the inspiration."
      topView={<FramedPicture asset={asset} />}
      height={240}
      buttonLabel="REPLACE"
      onButton={onReplace}
      secondaryLabel="CANCEL"
    />,
  );
}

const FramedPicture = ({ asset }: { readonly asset: InspirationAsset }) => (
  <div className={styles.framed}>
    <img src={inspirationImageUrl(asset)} alt="" />
  </div>
);
