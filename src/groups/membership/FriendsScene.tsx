import { picture } from '../../ui/pictures/picture';
import styles from './FriendsScene.module.css';

/** Shows players without any groups or suggestions what groups are like. */
export const FriendsScene = () => (
  <div className={styles.scene}>
    <img className={styles.lights} src={picture('groups/lights')} alt="" />
    <img className={styles.canvas} src={picture('groups/shared_canvas')} alt="" />
    <img className={styles.small} src={picture('groups/face_wink')} alt="" />
    <img className={styles.face} src={picture('groups/face_cool')} alt="" />
    <img className={styles.last} src={picture('groups/face_starry')} alt="" />
  </div>
);
