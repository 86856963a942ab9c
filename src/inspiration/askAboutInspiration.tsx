import type { InspirationAsset } from '../records/InspirationAsset';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import styles from './dialogs.module.css';
import { inspirationImageUrl } from './inspirationPicture';

interface Question {
  readonly title: string;
  readonly message: string;
  readonly yes: string;
}

function ask(asset: InspirationAsset, { title, message, yes }: Question, onYes: () => void): void {
  showPopup(
    <AppPopup
      title={title}
      message={message}
      topView={
        <div className={styles.framed}>
          <img src={inspirationImageUrl(asset)} alt="" />
        </div>
      }
      height={240}
      buttonLabel={yes}
      onButton={onYes}
      secondaryLabel="CANCEL"
    />,
  );
}

const removal: Question = {
  title: 'Remove Inspiration?',
  message: 'You can add it again from the inspiration store later',
  yes: 'REMOVE',
};
export const askToRemoveInspiration = (asset: InspirationAsset, onRemove: () => void): void =>
  ask(asset, removal, onRemove);

const replacement: Question = {
  title: 'Replace Inspiration?',
  message: 'This will also discard what you drew on the inspiration.',
  yes: 'REPLACE',
};
export const askToReplaceInspiration = (asset: InspirationAsset, onReplace: () => void): void =>
  ask(asset, replacement, onReplace);
