import { firstValueFrom, type Observable } from 'rxjs';
import { type Documents, deleteField } from '../../backend/Documents';
import { TypedCollection } from '../../backend/TypedCollection';
import type { StoredOf } from '../../records/collections';
import { type GroupDrawing, groupDrawingToMap, readGroupDrawingMap } from '../../records/DrawingData';
import { collectionPath } from '../../records/documentPath';
import { where } from '../../records/where';
import type { DrawingPage, GroupGallery } from '../../registry/contracts/GroupGallery';
import type { GroupPlayService } from '../../registry/contracts/GroupPlayService';
import { liveQuery } from '../streams';
import { succeeds } from '../succeeds';

/** The access rules of a hosted project allow at most this many drawings in a query. */
const pageSize = 10;

export class LiveGroupGallery implements GroupGallery {
  private readonly drawings: TypedCollection<GroupDrawing, StoredOf<'drawings_v3'>>;

  constructor(
    private readonly documents: Documents,
    private readonly play: Pick<GroupPlayService, 'slotsStream'>,
  ) {
    this.drawings = new TypedCollection(documents, collectionPath('drawings_v3'), {
      read: readGroupDrawingMap,
      write: groupDrawingToMap,
    });
  }

  async fetchGroupDrawing(drawingId: string): Promise<GroupDrawing | undefined> {
    const { data } = await this.documents.get(this.drawings.document(drawingId));
    return typeof data?.sid === 'string' ? readGroupDrawingMap(data) : undefined;
  }

  async recentGroupWords(groupId: string): Promise<readonly string[]> {
    const drawings = await this.queryDrawings(groupId).catch((error) => {
      console.error('The latest words of a group cannot be read', error);
      return [];
    });
    return drawings.map(({ meta }) => meta.word.word);
  }

  async groupDrawingsPage(groupId: string, from?: GroupDrawing): Promise<DrawingPage> {
    const slots = await firstValueFrom(this.play.slotsStream(groupId), { defaultValue: [] });
    const onCanvases = new Set(slots.map(({ turnDrawingKey }) => turnDrawingKey));
    let next = from;
    do {
      const page = await this.queryDrawings(groupId, next);
      const drawings = page.filter(({ id, archived }) => !archived && !onCanvases.has(id));
      next = page.length < pageSize ? undefined : page.at(-1);
      if (drawings.length > 0) return { drawings, next };
    } while (next);
    return { drawings: [], next };
  }

  archivedGroupDrawingsStream(groupId: string): Observable<readonly GroupDrawing[]> {
    return liveQuery(this.drawings, {
      where: [where('drawings_v3', 'gid', '==', groupId), where('drawings_v3', 'archived', '==', true)],
    });
  }

  setDrawingArchived(drawingId: string, isArchived: boolean): Promise<boolean> {
    const write = this.drawings.update(drawingId, { archived: isArchived || deleteField() });
    return succeeds(write, 'A drawing could not be moved to or from the archive');
  }

  private queryDrawings(groupId: string, after?: GroupDrawing): Promise<GroupDrawing[]> {
    return this.drawings.query({
      where: [where('drawings_v3', 'gid', '==', groupId)],
      orderBy: [{ field: ['meta', 'ct'], descending: true }],
      limit: pageSize,
      ...(after && { startAfter: [after.meta.createdAt] }),
    });
  }
}
