import { SoundButton } from '../buttons/SoundButton';
import { Chevron } from '../decorations/Chevron';
import styles from './ActionSheet.module.css';
import { showSheet } from './showSheet';
import { useCloseAnd } from './useClose';

export interface SheetAction {
  readonly title: string;
  readonly text: string;
  /** True if it can't be undone. */
  readonly isFinal?: boolean;
  readonly onTap: () => unknown;
}

interface ActionSheetProps {
  readonly title: string;
  readonly actions: readonly SheetAction[];
}

/** Shows a list of actions at the lower edge. The sheet closes before the chosen action runs. */
export function showActionSheet(props: ActionSheetProps): void {
  showSheet(<ActionSheet {...props} />);
}

function ActionSheet({ title, actions }: ActionSheetProps) {
  const closeAnd = useCloseAnd();
  return (
    <div className={styles.sheet}>
      <section>
        <h2>{title}</h2>
        {actions.map((action) => (
          <SoundButton key={action.title} className={styles.action} onTap={closeAnd(action.onTap)}>
            <span>
              <b data-final={action.isFinal || undefined}>{action.title}</b>
              {action.text}
            </span>
            <Chevron />
          </SoundButton>
        ))}
      </section>
      <SoundButton className={styles.cancel} onTap={closeAnd()}>
        Cancel
      </SoundButton>
    </div>
  );
}
