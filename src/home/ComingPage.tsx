import { type PictureName, picture as pictureOf } from '../ui/pictures/picture';
import styles from './ComingPage.module.css';

interface ComingPageProps {
  readonly title: string;
  readonly picture: PictureName;
  readonly text: string;
}

/** Says what a tab will hold. */
export function ComingPage({ title, picture, text }: ComingPageProps) {
  return (
    <div className={styles.page}>
      <h1>{title}</h1>
      <div className={styles.card}>
        <img className={styles.picture} src={pictureOf(picture)} alt="" />
        <img className={styles.soon} src={pictureOf('coming_soon_img')} alt="Coming soon" />
        <p>{text}</p>
      </div>
    </div>
  );
}
