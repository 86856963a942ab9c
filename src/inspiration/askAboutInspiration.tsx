import type { InspirationAsset } from '../records/InspirationAsset';
import { ask, type Question } from '../ui/overlays/ask';
import styles from './dialogs.module.css';
import { inspirationImageUrl } from './inspirationPicture';

const askAbout = (asset: InspirationAsset, question: Omit<Question, 'picture'>) =>
  ask({
    picture: (
      <div className={styles.framed}>
        <img src={inspirationImageUrl(asset)} alt="" />
      </div>
    ),
    no: 'CANCEL',
    ...question,
  });

export const askToRemoveInspiration = (asset: InspirationAsset) =>
  askAbout(asset, {
    title: 'Remove Inspiration?',
    message: 'You can add it again from the inspiration store later',
    yes: 'REMOVE',
  });

export const askToReplaceInspiration = (asset: InspirationAsset) =>
  askAbout(asset, {
    title: 'Replace Inspiration?',
    message: 'This will also discard what you drew on the inspiration.',
    yes: 'REPLACE',
    isHarmful: true,
  });
