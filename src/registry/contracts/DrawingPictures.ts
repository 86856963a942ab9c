import { serviceKey } from '../Registry';

/** The pictures of finished drawings. */
export interface DrawingPictures {
  /** What an image can load. Fails when there is no such drawing. */
  addressOf(drawingId: string): Promise<string>;
}
export const DrawingPictures = serviceKey<DrawingPictures>('DrawingPictures');
