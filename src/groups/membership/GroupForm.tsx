import type { ReactNode } from 'react';
import { groupNameLengths, maxDescriptionLength } from '../../data/groups/groupLimits';
import { GroupPicture } from '../../profile/GroupAvatar';
import { choosePhoto, usePngAddress } from '../../profile/PhotoPicker';
import type { GroupType } from '../../records/enumerations';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { isKey } from '../../ui/isKey';
import { picture } from '../../ui/pictures/picture';
import styles from './GroupForm.module.css';
import { groupTypeStyle } from './groupTypeStyle';

interface GroupFormProps {
  readonly type: GroupType;
  /** Set for an existing group, which has its own colour. */
  readonly color?: string;
  readonly photo: Uint8Array | undefined;
  /** Address of the stored photo. */
  readonly photoAddress?: string;
  readonly onPhoto: (photo: Uint8Array) => void;
  readonly children: ReactNode;
}

/** A form with the group's picture on top. Its colour tells whether the group is public or private. */
export function GroupForm({
  type,
  color = type === 'public' ? '#34aaff' : '#9a6bff',
  photo,
  photoAddress = '',
  onPhoto,
  children,
}: GroupFormProps) {
  const picked = usePngAddress(photo);
  const address = picked ?? photoAddress;
  const action = address ? 'Change photo' : 'Add a photo';
  const choosePicture = async () => {
    const chosen = await choosePhoto();
    if (chosen) onPhoto(chosen);
  };
  return (
    <section className={styles.sheet} style={groupTypeStyle(type)}>
      <SoundButton className={styles.photo} label={action} onTap={choosePicture}>
        <GroupPicture address={address} color={color} size={92} />
        <img src={picture('camera_icn')} alt="" />
        <FitText className={styles.action}>{action}</FitText>
      </SoundButton>
      {children}
    </section>
  );
}

interface TextFieldProps {
  readonly value: string;
  readonly error: string | undefined;
  readonly onChange: (text: string) => void;
}

export function NameField({ value, error, onChange }: TextFieldProps) {
  return (
    <label className={styles.field}>
      <input
        placeholder="Add Group Name"
        aria-label="Group Name"
        aria-invalid={error !== undefined}
        autoComplete="off"
        autoCapitalize="sentences"
        maxLength={groupNameLengths.max}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      {error && <small role="alert">{error}</small>}
    </label>
  );
}

export function DescriptionField({ value, error, onChange }: TextFieldProps) {
  return (
    <label className={styles.field}>
      <textarea
        placeholder="Add Group Description (Optional)"
        aria-label="Group Description"
        aria-invalid={error !== undefined}
        rows={3}
        maxLength={maxDescriptionLength}
        enterKeyHint="done"
        value={value}
        onKeyDown={(event) => {
          if (!isKey(event, 'Enter')) return;
          event.preventDefault();
          event.currentTarget.blur();
        }}
        onChange={(event) => onChange(event.target.value.replaceAll('\n', ' '))}
      />
      {error && <small role="alert">{error}</small>}
    </label>
  );
}
