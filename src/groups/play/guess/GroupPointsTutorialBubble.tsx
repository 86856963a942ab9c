import { DepthButton } from '../../../ui/buttons/DepthButton';
import { CoachBubble } from '../../../ui/coach/CoachBubble';
import { picture } from '../../../ui/pictures/picture';
import styles from './GroupPointsTutorialBubble.module.css';

/** Explains once what points are for. Placed where the continue button will appear. */
export const GroupPointsTutorialBubble = ({ onHeard }: { readonly onHeard: () => void }) => (
  <CoachBubble width={277} tip={{ side: 'up', at: 0.5 }} className={styles.bubble} onHeard={onHeard}>
    <div className={styles.text}>
      <img src={picture('groups/group_ftue_trophy')} alt="" />
      <div>
        <b>Group Points!</b>
        <p>Earn group points when you guess & draw. Win as many as you can to get ahead!</p>
      </div>
    </div>
    {/* Inert, since a tap anywhere on the bubble closes it. */}
    <span className={styles.ok} inert>
      <DepthButton label="OK" width={64} height={30} fontSize={16} onTap={onHeard} />
    </span>
  </CoachBubble>
);
