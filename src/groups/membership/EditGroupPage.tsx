import { useEffect, useMemo, useState } from 'react';
import { membershipIn } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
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

export default function EditGroupPage({ args: [first] }: PageProps<'/groupDetails'>) {
  const groups = service(GroupsService);
  const group = useGroup(first);
  const photos = useMemo(() => groups.groupPhotoStream(first.id), [groups, first.id]);
  const photoAddress = useStream(photos, '');
  const { currentPlayer, playerId } = service(OwnPlayer);
  /** The fields that the player has changed. The others follow the group, which another admin may be editing, too. */
  const [edits, setEdits] = useState<Partial<Pick<Group, 'name' | 'description' | 'minLevelToJoin'>>>({});
  const { name, description, minLevelToJoin } = { ...group, ...edits };
  const [photo, setPhoto] = useState<Uint8Array>();
  const [isUpdating, setUpdating] = useState(false);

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
  const update = async () => {
    setUpdating(true);
    const outcome = await service(GroupEditor).updateGroupDetails(group.id, changes);
    setUpdating(false);
    if (outcome === 'stored') leave();
    else if (outcome === 'photoFailed') showToast('The photo could not be saved. Please try again.');
    else showToast('The changes could not be saved. Please try again.');
  };
  useBackHandler(() => {
    if (!isChanged) return false;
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
            onChange={(level) => setEdits({ ...edits, minLevelToJoin: level })}
          />
        )}
        <NameField value={name} error={nameError} onChange={(text) => setEdits({ ...edits, name: text })} />
        <DescriptionField
          value={description}
          error={descriptionError}
          onChange={(text) => setEdits({ ...edits, description: text })}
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
