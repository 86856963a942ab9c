import { useEffect, useState } from 'react';
import { publicFoundingLevel } from '../../data/groups/groupLimits';
import { useOwnPlayer } from '../../profile/usePlayer';
import type { GroupType } from '../../records/enumerations';
import { newUuid } from '../../records/uuid';
import { type CreateGroupOutcome, GroupEditor } from '../../registry/contracts/GroupEditor';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import { PriceTag } from '../../ui/coins/PriceTag';
import { showInsufficientCoins } from '../../ui/coins/showInsufficientCoins';
import { FitText } from '../../ui/frame/FitText';
import { useIsPending } from '../../ui/loading/requestOnce';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showToast, violetToast } from '../../ui/overlays/toasts';
import { badgePicture, picture } from '../../ui/pictures/picture';
import { isolateName } from '../../ui/text';
import styles from './CreateGroupPage.module.css';
import { DescriptionField, GroupForm, NameField } from './GroupForm';
import { GroupPage } from './GroupPage';
import { newDescriptionError, newNameError } from './groupTexts';
import { MinimumLevel } from './MinimumLevel';
import { showGroupLimitPopup, showNotice } from './notices';
import { forgetGroupForm, useGroupForm } from './useGroupForm';

const creation = 'create a group';
const formPlace = 'newGroup';

type ChosenType = 'public' | 'private';

const purpose = {
  public: 'Create a public group to let people around the world join your group.',
  private: 'Create a private group & invite friends to draw & guess with you!',
} as const;

export default function CreateGroupPage() {
  const editor = service(GroupEditor);
  const { privateUsers, privateUser } = service(OwnPlayer);
  const { level = 0 } = useOwnPlayer().user;
  useStream(privateUsers, privateUser);
  /** True if the player may create a public group now. */
  const [canBePublic, setCanBePublic] = useState(false);
  const { fields, change, photo, setPhoto } = useGroupForm(formPlace);
  // The name is undefined until the player has typed something, so that the empty form shows no error.
  const { type = canBePublic ? 'public' : 'private', name, description = '', minLevelToJoin = 1 } = fields;

  const isPublicOpen = level >= publicFoundingLevel;
  useEffect(() => {
    if (isPublicOpen) void editor.canCreateMoreGroups('public').then(setCanBePublic);
  }, [editor, isPublicOpen]);

  /** A group with another name or of another type is another group. */
  const choose = (chosen: ChosenType) => chosen !== type && change({ type: chosen, id: undefined });
  const choosePublic = async () => {
    if (!(await editor.canCreateMoreGroups('public'))) showLimit('public');
    else if (isPublicOpen) choose('public');
    else {
      showNotice({
        picture: <img className={styles.badge} src={badgePicture('bdgDesigner')} alt="" />,
        title: `Reach Level ${publicFoundingLevel}`,
        message: 'Only Designers can create public groups. Play more to unlock badge!',
      });
    }
  };
  const create = async () => {
    if (name === undefined || newNameError(name) || newDescriptionError(description)) {
      change({ name: name ?? '' });
      return;
    }
    // Kept with the form: if the phone closes the game before the answer comes, the next try founds no second group.
    const { id = newUuid() } = fields;
    change({ id, type });
    const wish = { id, type, name: name.trim(), description: description.trim(), minLevelToJoin, photo };
    await requestWithSpinner({
      name: creation,
      message: 'Creating group...',
      send: () => editor.createGroupWithPayment(wish),
      onResult: (outcome) => takeOutcome(outcome, type),
    });
  };

  const price = editor.groupCreationPrice(type);
  const nameError = name === undefined ? undefined : newNameError(name);
  const descriptionError = newDescriptionError(description);
  const isReady = name !== undefined && !nameError && !descriptionError;
  const isOut = useIsPending(creation);
  return (
    <GroupPage title="Create Group" hasTown action={<HeaderCoinBalance />}>
      <GroupForm type={type} photo={photo} onPhoto={setPhoto}>
        <div className={styles.types} role="radiogroup" aria-label="Type of group">
          <TypeChoice type="public" chosen={type} isLocked={!canBePublic} onTap={choosePublic} />
          <TypeChoice type="private" chosen={type} onTap={() => choose('private')} />
        </div>
        {type === 'public' && (
          <MinimumLevel
            value={minLevelToJoin}
            ownLevel={level}
            onChange={(level) => change({ minLevelToJoin: level })}
            startsOpen
          />
        )}
        <p className={styles.purpose}>
          <img src={picture(`groups/group_${type}_icn`)} alt="" />
          {purpose[type]}
        </p>
        <NameField
          value={name ?? ''}
          error={nameError}
          onChange={(text) => change({ name: text, id: undefined })}
        />
        <DescriptionField
          value={description}
          error={descriptionError}
          onChange={(text) => change({ description: text })}
        />
        <div className={styles.create} data-ready={isReady || undefined}>
          <DepthButton
            label={isOut ? 'Please wait...' : 'CREATE'}
            width="100%"
            height={50}
            fontSize={22}
            disabled={isOut}
            onTap={create}
          >
            {price > 0 && !isOut && <PriceTag coins={price} />}
          </DepthButton>
        </div>
      </GroupForm>
    </GroupPage>
  );
}

function takeOutcome(outcome: CreateGroupOutcome, type: GroupType): void {
  if (outcome === 'limit') showLimit(type);
  else if (outcome === 'insufficientCoins') void showInsufficientCoins();
  else if (outcome === 'failed') {
    showToast('Group was not created, try again later', violetToast);
  } else {
    forgetGroupForm(formPlace);
    if (outcome.isPhotoMissing) showToast('The photo could not be saved. You can add it later.');
    // If the player has opened another page, the group is only announced and not opened.
    if (!appNavigator.isOnTop('/createGroup')) {
      showToast(`"${isolateName(outcome.group.name)}" is ready.`, { isDone: true });
      return;
    }
    appNavigator.pop();
    openGroupHomeScreen(outcome.group);
    void appNavigator.push('/manageGroupMembers', [outcome.group]);
  }
}

const showLimit = (type: GroupType) =>
  showGroupLimitPopup(type, () => appNavigator.isOnTop('/createGroup') && appNavigator.pop());

interface TypeChoiceProps {
  readonly type: 'public' | 'private';
  readonly chosen: string;
  readonly isLocked?: boolean;
  readonly onTap: () => unknown;
}

function TypeChoice({ type, chosen, isLocked, onTap }: TypeChoiceProps) {
  return (
    <SoundButton className={styles.type} pressed={type === chosen} onTap={onTap}>
      <i />
      <FitText>{type === 'public' ? 'Public' : 'Private'}</FitText>
      {isLocked && (
        <span
          className={styles.lock}
          style={{ maskImage: `url("${picture('groups/group_lock_icn')}")` }}
          role="img"
          aria-label="locked"
        />
      )}
    </SoundButton>
  );
}
