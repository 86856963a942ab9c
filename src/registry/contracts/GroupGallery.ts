import type { Observable } from 'rxjs';
import type { GroupDrawing } from '../../records/DrawingData';
import { serviceKey } from '../Registry';

export interface DrawingPage {
  /** Newest first, without drawings that are still on a canvas or in the archive. */
  readonly drawings: readonly GroupDrawing[];
  /** Start of the next page; undefined after the last one. */
  readonly next: GroupDrawing | undefined;
}

/** The drawings of groups. */
export interface GroupGallery {
  /** Returns undefined if there is no such drawing or it belongs to no group. */
  fetchGroupDrawing(drawingId: string): Promise<GroupDrawing | undefined>;
  /** Returns the words that the group drew lately, newest first. */
  recentGroupWords(groupId: string): Promise<readonly string[]>;
  groupDrawingsPage(groupId: string, from?: GroupDrawing): Promise<DrawingPage>;
  archivedGroupDrawingsStream(groupId: string): Observable<readonly GroupDrawing[]>;
  setDrawingArchived(drawingId: string, isArchived: boolean): Promise<boolean>;
}
export const GroupGallery = serviceKey<GroupGallery>('GroupGallery');
