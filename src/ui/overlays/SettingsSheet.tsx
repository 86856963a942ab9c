import { type ReactNode, useId } from 'react';
import { SoundButton } from '../buttons/SoundButton';
import { Switch } from '../buttons/Switch';
import { Chevron } from '../decorations/Chevron';
import { LongText } from '../frame/LongText';
import { type PictureName, picture } from '../pictures/picture';
import { playSound } from '../playSound';
import styles from './SettingsSheet.module.css';
import { useClose } from './useClose';

interface SettingsSheetProps {
  /** Picture of the player or group, 76 design pixels wide, over the upper edge. */
  readonly face: ReactNode;
  readonly title?: string;
  readonly subtitle?: ReactNode;
  readonly children: ReactNode;
}

/** Settings and actions for a game, group or member, at the lower edge. Open it with `showSheet`. */
export function SettingsSheet({ face, title = 'Settings', subtitle = '', children }: SettingsSheetProps) {
  const close = useClose();
  return (
    <div className={styles.sheet}>
      <section>
        <div className={styles.face}>{face}</div>
        <h2>
          <LongText>{title}</LongText>
        </h2>
        <p>
          <LongText>{subtitle}</LongText>
        </p>
        {children}
      </section>
      <SoundButton className={styles.cancel} onTap={() => close()}>
        Cancel
      </SoundButton>
    </div>
  );
}

interface RowProps {
  readonly icon: PictureName;
  readonly title: string;
  readonly text?: string;
}

interface SettingsActionProps extends RowProps {
  /** True if it can't be undone. */
  readonly isFinal?: boolean;
  readonly onTap: () => unknown;
}

export function SettingsAction({ isFinal, onTap, ...row }: SettingsActionProps) {
  return (
    <SoundButton className={styles.row} onTap={onTap}>
      <Label {...row} isFinal={isFinal} />
      <Chevron className={styles.chevron} />
    </SoundButton>
  );
}

interface SettingsSwitchProps extends RowProps {
  readonly isOn: boolean;
  readonly onChange: (isOn: boolean) => void;
}

export function SettingsSwitch({ isOn, onChange, ...row }: SettingsSwitchProps) {
  const id = useId();
  return (
    <label className={styles.row} htmlFor={id}>
      <Label {...row} />
      <Switch
        id={id}
        isOn={isOn}
        onChange={(isOn) => {
          playSound('audio/button_sound.mp3');
          onChange(isOn);
        }}
      />
    </label>
  );
}

const Label = ({ icon, title, text, isFinal }: RowProps & { readonly isFinal?: boolean }) => (
  <>
    <img className={styles.icon} src={picture(icon)} alt="" />
    <span className={styles.words}>
      <b data-final={isFinal || undefined}>{title}</b>
      {text}
    </span>
  </>
);
