import { useCallback, useEffect, useMemo, useReducer, useState } from 'react';
import { EMPTY } from 'rxjs';
import { isGroupAdmin, isGroupMember } from '../../data/groups/membershipRules';
import type { GroupDrawing } from '../../records/DrawingData';
import type { Group } from '../../records/groups/Group';
import { GroupGallery } from '../../registry/contracts/GroupGallery';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { showDrawing } from '../../sharing/showDrawing';
import { useStream } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { Chevron } from '../../ui/decorations/Chevron';
import { LoadMoreTrigger } from '../../ui/frame/LoadMoreTrigger';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { showFailed, showToast } from '../../ui/overlays/toasts';
import { DrawingThumb } from '../../ui/pictures/DrawingThumb';
import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import styles from './GroupDrawings.module.css';
import { groupInviteDialog } from './groupInviteDialog';
import list from './list.module.css';

/** The group's drawings. Owners and moderators can archive them. */
export function GroupDrawings({ group }: { group: Group }) {
  const gallery = service(GroupGallery);
  const { playerId } = service(OwnPlayer);
  const isAdmin = isGroupAdmin(group, playerId);
  const isMember = isGroupMember(group, playerId);
  const archived = useStream(
    useMemo(
      () => (isMember ? gallery.archivedGroupDrawingsStream(group.id) : EMPTY),
      [gallery, group.id, isMember],
    ),
    [],
  );
  const { drawings, add, more, loadMore } = useDrawings(group.id);
  const [isArchiveOpen, setArchiveOpen] = useState(false);
  /** Id of the drawing whose menu is open. */
  const [menu, setMenu] = useState('');
  const isArchived = (id: string) => archived.some((drawing) => drawing.id === id);
  const shown = drawings.filter(({ id }) => !isArchived(id));

  const archive = async (drawing: GroupDrawing, isAway: boolean) => {
    setMenu('');
    if (!(await gallery.setDrawingArchived(drawing.id, isAway))) showFailed();
    else if (!isAway) add([drawing]);
  };
  const open = ({ id }: GroupDrawing) => (isMember ? showDrawing(id) : void groupInviteDialog(group));
  const tiles = (which: readonly GroupDrawing[], isAway: boolean) => (
    <div className={styles.grid}>
      {which.map((drawing) => (
        <div key={drawing.id} className={styles.tile} data-open={menu === drawing.id || undefined}>
          <SoundButton label="Drawing" className={styles.picture} onTap={() => open(drawing)}>
            <DrawingThumb drawingKey={drawing.id} />
          </SoundButton>
          {menu === drawing.id && (
            <div className={styles.menu}>
              <button type="button" aria-label="Close the menu" onClick={() => setMenu('')} />
              <DepthButton
                label={isAway ? 'UnArchive' : 'Archive'}
                width="86%"
                height={32}
                fontSize={14}
                onTap={() => archive(drawing, !isAway)}
              />
            </div>
          )}
          {isAdmin && (
            <SoundButton
              className={styles.dots}
              label={menu === drawing.id ? 'Close the menu' : 'What to do with this drawing'}
              onTap={() => setMenu(menu === drawing.id ? '' : drawing.id)}
            >
              <span>{menu === drawing.id ? '✕' : '•••'}</span>
            </SoundButton>
          )}
        </div>
      ))}
    </div>
  );
  return (
    <>
      {tiles(shown, false)}
      {more === 'loading' && <LoadingSpinner />}
      {more === 'none' && shown.length === 0 && <p className={styles.nothing}>No Drawings!</p>}
      {more === 'some' && <LoadMoreTrigger key={drawings.length} onReach={loadMore} />}
      {more === 'failed' && (
        <SoundButton className={styles.more} onTap={loadMore}>
          Try Again
        </SoundButton>
      )}
      {isAdmin && archived.length > 0 && (
        <>
          <SoundButton
            className={styles.archive}
            pressed={isArchiveOpen}
            onTap={() => setArchiveOpen(!isArchiveOpen)}
          >
            <img src={picture('groups/group_archive_icn')} alt="" />
            <span>
              Archived {pluralize('Drawing', archived.length)} <b>({archived.length})</b>
            </span>
            <Chevron className={list.chevron} to="down" />
          </SoundButton>
          {isArchiveOpen && tiles(archived, true)}
        </>
      )}
    </>
  );
}

/** Loads the group's drawings page by page. */
function useDrawings(groupId: string) {
  const gallery = service(GroupGallery);
  const [drawings, add] = useReducer(withDrawings, []);
  const [next, setNext] = useState<GroupDrawing>();
  const [more, setMore] = useState<'loading' | 'some' | 'none' | 'failed'>('loading');
  const load = useCallback(
    async (from?: GroupDrawing) => {
      setMore('loading');
      try {
        const page = await gallery.groupDrawingsPage(groupId, from);
        add(page.drawings);
        setNext(page.next);
        setMore(page.next ? 'some' : 'none');
      } catch (error) {
        console.error('The drawings cannot be read', error);
        showToast('The drawings could not be loaded.');
        setMore('failed');
      }
    },
    [gallery, groupId],
  );
  useEffect(() => void load(), [load]);
  return { drawings, add, more, loadMore: () => load(next) };
}

/** Returns all drawings, newest first. One that comes back from the archive may be in a page that is loaded later, too. */
function withDrawings(
  before: readonly GroupDrawing[],
  more: readonly GroupDrawing[],
): readonly GroupDrawing[] {
  const all = new Map([...before, ...more].map((drawing) => [drawing.id, drawing]));
  return [...all.values()].sort((one, other) => other.meta.createdAt.compare(one.meta.createdAt));
}
