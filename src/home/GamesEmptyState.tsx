import { openPlayerSearchSheet } from '../games/openPlayerSearchSheet';
import { DepthButton } from '../ui/buttons/DepthButton';
import { picture } from '../ui/pictures/picture';
import styles from './GamesEmptyState.module.css';

/** `text` says why the list is empty. */
export function GamesEmptyState({ text }: { text: string }) {
  return (
    <div className={styles.empty}>
      <img src={picture('pencil_graphic')} alt="" />
      <p>{text}</p>
      <DepthButton
        label="START A GAME"
        height={46}
        width="70%"
        fontSize={24}
        onTap={() => openPlayerSearchSheet()}
      />
    </div>
  );
}
