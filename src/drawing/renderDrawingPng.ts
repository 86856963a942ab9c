import { canvasPng } from '../device/canvasPng';
import type { CanvasSize, DrawingData } from '../records/DrawingData';
import { inkOf } from './InkLine';
import { paintPiece } from './paintPiece';
import { ReplayPen } from './ReplayPen';

/** Size of every drawing's picture, whatever the size of its board. */
const boardSize: CanvasSize = { width: 512, height: 531.6718587746625 };

/** Milliseconds of work before a pause, so that animations keep running. */
const maxBlockingTime = 8;

const nextTask = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });

/** Paints a drawing on white paper as a PNG of 512 x 531 pixels. Returns undefined for a drawing without commands. */
export async function renderDrawingPng(
  drawing: Pick<DrawingData, 'commands' | 'meta'>,
): Promise<Uint8Array | undefined> {
  if (drawing.commands.length === 0) return undefined;
  const pen = new ReplayPen(drawing.meta.canvasSize ?? boardSize, boardSize);
  for (const command of drawing.commands) pen.apply(command);

  const element = document.createElement('canvas');
  element.width = Math.trunc(boardSize.width);
  element.height = Math.trunc(boardSize.height);
  const canvas = element.getContext('2d');
  if (!canvas) throw new Error('This device cannot paint the picture');
  canvas.fillStyle = '#fff';
  canvas.fillRect(0, 0, element.width, element.height);

  let blockingEnd = performance.now() + maxBlockingTime;
  for (const stroke of pen.strokes) {
    for (const piece of inkOf(stroke).pieces()) {
      paintPiece(canvas, stroke, piece, true);
      if (performance.now() < blockingEnd) continue;
      await nextTask();
      blockingEnd = performance.now() + maxBlockingTime;
    }
  }
  return new Uint8Array(await (await canvasPng(element)).arrayBuffer());
}
