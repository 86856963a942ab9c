import { useEffect } from 'react';
import { checkNameProfanity } from '../services/account/checkNameProfanity';
import { DepthButton } from '../ui/buttons/DepthButton';
import { showPopup } from '../ui/overlays/showPopup';
import { useClose } from '../ui/overlays/useClose';
import { isBlank } from '../ui/text';
import { useKeyboardHeight } from '../ui/useKeyboardHeight';
import { removeUnsent, useUnsent } from '../ui/useUnsent';
import styles from './EditNameDialog.module.css';
import { useNameField } from './useNameField';

const place = 'name';
const errorOf = (name: string) => (name === '' ? 'Username cannot be empty' : checkNameProfanity(name));

function EditNameDialog({ current }: { current: string }) {
  const close = useClose();
  const [typed, setTyped] = useUnsent(place, current);
  const { name, setName, error, isFine } = useNameField(typed, errorOf, 200);
  // Stays only if the phone closes the game while the player is typing.
  useEffect(() => () => removeUnsent(place), []);
  const isUseful = name.trim() !== current.trim() && name.trim().length >= 3 && !isBlank(name);
  const update = () => {
    if (isFine() && isUseful) close(name.trim());
  };
  return (
    <div className={styles.page} style={{ paddingBottom: useKeyboardHeight() }}>
      <form
        className={styles.card}
        onSubmit={(event) => {
          event.preventDefault();
          update();
        }}
      >
        <h2>Edit Name</h2>
        <input
          // biome-ignore lint/a11y/noAutofocus: it was opened to type
          autoFocus
          value={name}
          placeholder="Enter your name"
          aria-label="Name"
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          maxLength={100}
          onFocus={({ target }) => target.select()}
          onChange={({ target }) => {
            setName(target.value);
            setTyped(target.value);
          }}
        />
        <em role="alert">{error}</em>
        <div className={styles.buttons}>
          <DepthButton label="Cancel" color="secondary" width={132} height={40} onTap={() => close()} />
          <DepthButton
            label="Update"
            width={132}
            height={40}
            disabled={!isUseful || error !== undefined}
            onTap={update}
          />
        </div>
      </form>
    </div>
  );
}

/** Asks for a new display name. Returns undefined if it stays as it is. */
export function askForName(current: string): Promise<string | undefined> {
  return showPopup<string>(<EditNameDialog current={current} />).closed;
}
