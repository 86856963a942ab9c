import { serviceKey } from '../Registry';

/** The pictures of finished drawings. */
export interface DrawingPictures {
  /** Returns the address of the drawing's picture. Fails if there is no such drawing. */
  addressOf(drawingId: string): Promise<string>;
}
export const DrawingPictures = serviceKey<DrawingPictures>('DrawingPictures');
