import { useEffect, useMemo, useRef } from 'react';
import { membershipIn } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { useIsPending } from '../../ui/loading/requestOnce';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useOnTop } from '../../ui/navigation/pageHooks';
import { ask } from '../../ui/overlays/ask';
import { showToast } from '../../ui/overlays/toasts';
import { playerColor } from '../../ui/playerColor';
import styles from './EditGroupPage.module.css';
import { DescriptionField, GroupForm, NameField } from './GroupForm';
import { GroupPage } from './GroupPage';
import { GroupTypePill } from './GroupTypePill';
import { editedDescriptionError, editedNameError } from './groupTexts';
import { MinimumLevel } from './MinimumLevel';
import { useGroup } from './useGroup';
import { forgetGroupForm, useGroupForm } from './useGroupForm';

export default function EditGroupPage({ args: [first] }: PageProps<'/groupDetails'>) {
  const groups = service(GroupsService);
  const group = useGroup(first);
  const photos = useMemo(() => groups.groupPhotoStream(first.id), [groups, first.id]);
  const photoAddress = useStream(photos, '');
  const { currentPlayer, playerId } = service(OwnPlayer);
  const place = `group.${first.id}`;
  const { fields, change, photo, setPhoto } = useGroupForm(place, group);
  // Fields that the player hasn't changed follow the group, which another admin may be editing, too.
  const { name, description, minLevelToJoin } = { ...group, ...fields };
  const request = `change group ${first.id}`;
  const isUpdating = useIsPending(request);
  const isOut = useRef(isUpdating);
  isOut.current = isUpdating;
  // Changes stay if the phone closes the game, or until the backend has taken them.
  useEffect(
    () => () => {
      if (!isOut.current) forgetGroupForm(place);
    },
    [place],
  );

  /** The fields that differ from the stored group. */
  const changes = {
    ...(name.trim() !== group.name && { name: name.trim() }),
    ...(description.trim() !== group.description && { description: description.trim() }),
    ...(minLevelToJoin !== group.minLevelToJoin && { minLevelToJoin }),
    ...(photo && { photo }),
  };
  const isChanged = Object.keys(changes).length > 0;
  // An unchanged name isn't checked: it may be older than the present rules.
  const nameError = changes.name === undefined ? undefined : editedNameError(name);
  const descriptionError =
    changes.description === undefined ? undefined : editedDescriptionError(description);
  const isReady = isChanged && !nameError && !descriptionError && !isUpdating;

  /** Checks the top page first, since the player may have gone back during the request. */
  const leave = () => {
    if (appNavigator.isOnTop('/groupDetails')) appNavigator.pop();
  };
  const isDemoted = membershipIn(group, playerId) === 'member';
  const isOnTop = useOnTop();
  useEffect(() => {
    if (!isDemoted || !isOnTop) return;
    showToast('Only the owner and moderators can change the group.');
    appNavigator.pop();
  }, [isDemoted, isOnTop]);
  const update = () =>
    requestWithSpinner({
      name: request,
      send: () => service(GroupEditor).updateGroupDetails(group.id, changes),
      onResult: (outcome) => {
        if (outcome === 'photoFailed') showToast('The photo could not be saved. Please try again.');
        else if (outcome === 'failed') showToast('The changes could not be saved. Please try again.');
        else {
          forgetGroupForm(place);
          leave();
        }
      },
    });
  useBackHandler(() => {
    // What is on its way can't be discarded any more.
    if (!isChanged || isUpdating) return false;
    const question = {
      picture: <GroupAvatar groupId={group.id} size={84} />,
      title: 'Discard Changes?',
      message: 'Are you sure you want to discard your changes?',
    };
    void ask(question).then((isSure) => isSure && leave());
    return true;
  });

  return (
    <GroupPage title="Group Details" hasTown>
      <GroupForm
        type={group.type}
        color={playerColor(group.id)}
        photo={photo}
        photoAddress={photoAddress}
        onPhoto={setPhoto}
      >
        <div className={styles.type}>
          <GroupTypePill type={group.type} />
        </div>
        {group.type === 'public' && (
          <MinimumLevel
            value={minLevelToJoin}
            ownLevel={currentPlayer.user.level ?? 0}
            onChange={(level) => change({ minLevelToJoin: level })}
          />
        )}
        <NameField value={name} error={nameError} onChange={(text) => change({ name: text })} />
        <DescriptionField
          value={description}
          error={descriptionError}
          onChange={(text) => change({ description: text })}
        />
        <DepthButton
          className={styles.update}
          label={isUpdating ? 'UPDATING...' : 'UPDATE'}
          width="100%"
          height={50}
          fontSize={22}
          disabled={!isReady}
          onTap={update}
        />
      </GroupForm>
    </GroupPage>
  );
}
