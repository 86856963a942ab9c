import type { Observable } from 'rxjs';
import type { GroupDrawing } from '../../records/DrawingData';
import { serviceKey } from '../Registry';

export interface DrawingPage {
  /** The newest first; without those on canvases and in the archive. */
  readonly drawings: readonly GroupDrawing[];
  /** Where the next page begins; undefined after the last one. */
  readonly next: GroupDrawing | undefined;
}

/** What a group has drawn. */
export interface GroupGallery {
  /** Undefined when there is no such drawing or it belongs to no group. */
  fetchGroupDrawing(drawingId: string): Promise<GroupDrawing | undefined>;
  /** What the group drew lately, the newest first. */
  recentGroupWords(groupId: string): Promise<readonly string[]>;
  groupDrawingsPage(groupId: string, from?: GroupDrawing): Promise<DrawingPage>;
  archivedGroupDrawingsStream(groupId: string): Observable<readonly GroupDrawing[]>;
  setDrawingArchived(drawingId: string, isArchived: boolean): Promise<boolean>;
}
export const GroupGallery = serviceKey<GroupGallery>('GroupGallery');
