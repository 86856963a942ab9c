import { CommandRecorder } from '../../src/drawing/CommandRecorder';
import { DrawingBoard } from '../../src/drawing/DrawingBoard';
import { DrawingController } from '../../src/drawing/DrawingController';
import { renderDrawingPng } from '../../src/drawing/renderDrawingPng';
import { StrokeCanvas } from '../../src/drawing/StrokeCanvas';
import { brushSizes } from '../../src/drawing/tools/brushSizes';
import {
  type GameDrawing,
  gameDrawingToMap,
  newGameDrawing,
  readGameDrawingMap,
} from '../../src/records/DrawingData';
import { newWord } from '../../src/records/Word';

const board = { width: 390, height: 404.5 };
const shown = { width: 512, height: 531 };
/** The picture cuts off a fraction of a pixel at its edge, so the canvas in this comparison does, too. */
const shownBoard = { width: board.width, height: (board.height * 531) / 531.6718587746625 };

/** Returns a simple random generator with a seed. */
function randomSource(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

function newCanvas(): { canvas: StrokeCanvas; element: HTMLCanvasElement } {
  const element = document.createElement('canvas');
  return { element, canvas: new StrokeCanvas(element) };
}

/** Simulates a restless player, whose strokes are interrupted by tools, undo, the trash or another finger. */
function playSession(seed: number, paint: (controller: DrawingController) => void): GameDrawing {
  const random = randomSource(seed);
  let time = 0;
  const recorder = new CommandRecorder(newGameDrawing('game', 'canvas', 'me', newWord()), () => time);
  const controller = new DrawingController<GameDrawing>(recorder);
  controller.boardFor(board);
  const size = () => brushSizes[random(brushSizes.length)]!.width;
  const actions: (() => void)[] = [
    () => controller.setPenColor(0xff000000 + random(0xffffff)),
    () => controller.setPenSize(size()),
    () => controller.setEraserSize(size()),
    () => controller.activateEraser(),
    () => controller.activatePen(),
    () => controller.undo(),
    () => controller.penUp(),
    () => random(6) === 0 && controller.trash(),
  ];
  for (let stroke = 0; stroke < 40; stroke++) {
    controller.penDown({ x: random(39_000) / 100, y: random(40_000) / 100 });
    const reach = 4 + random(40);
    for (let moves = random(30); moves > 0; moves--) {
      time += random(30);
      controller.movePen({ x: (random(2000) / 1000 - 1) * reach, y: (random(2000) / 1000 - 1) * reach });
      if (random(4) === 0) paint(controller);
      if (random(60) === 0) actions[random(actions.length)]!();
    }
    if (random(5) > 0) controller.penUp();
    if (random(2) === 0) actions[random(actions.length)]!();
    paint(controller);
  }
  const drawing = controller.finishDrawing();
  paint(controller);
  return drawing;
}

function pixelsOnPaper(source: CanvasImageSource): Uint8ClampedArray {
  const paper = new OffscreenCanvas(shown.width, shown.height).getContext('2d')!;
  paper.fillStyle = '#fff';
  paper.fillRect(0, 0, shown.width, shown.height);
  paper.drawImage(source, 0, 0);
  return paper.getImageData(0, 0, shown.width, shown.height).data;
}

/** Returns the share of pixels with clearly different colours, in thousandths of the picture. */
function difference(a: Uint8ClampedArray, b: Uint8ClampedArray): number {
  let different = 0;
  for (let i = 0; i < a.length; i += 4) {
    const apart = Math.max(
      Math.abs(a[i]! - b[i]!),
      Math.abs(a[i + 1]! - b[i + 1]!),
      Math.abs(a[i + 2]! - b[i + 2]!),
    );
    if (apart > 40) different++;
  }
  return (different * 4000) / a.length;
}

async function compare(seed: number) {
  const live = newCanvas();
  live.canvas.resize(shownBoard, shown, 1);
  let paints = 0;
  let growth = 0;
  const drawing = playSession(seed, ({ mainLayer: { strokes, currentStroke } }) => {
    live.canvas.show(strokes, currentStroke);
    if (++paints % 20 > 0) return;
    const atOnce = newCanvas();
    atOnce.canvas.resize(shownBoard, shown, 1);
    atOnce.canvas.show(strokes, currentStroke);
    growth = Math.max(growth, difference(pixelsOnPaper(live.element), pixelsOnPaper(atOnce.element)));
  });
  const stored = readGameDrawingMap(gameDrawingToMap(drawing));

  // Replays frame by frame, to check that strokes which were erased or undone leave no trace.
  const replayed = newCanvas();
  replayed.canvas.resize(shownBoard, shown, 1);
  let frame: ((now: number) => void) | undefined;
  const replay = new DrawingBoard(
    stored,
    {},
    {
      next(callback) {
        frame = callback;
        return () => {
          frame = undefined;
        };
      },
    },
  );
  replay.currentStrokeChanged.subscribe(() => {
    const { strokes, currentStroke } = replay;
    replayed.canvas.show(strokes, currentStroke.isEraser ? undefined : currentStroke);
  });
  let playing = true;
  void replay.resetDrawingBoard(board.width, board.height).then(() => {
    playing = false;
  });
  for (let now = 0; playing && now < 600_000; now += 100) {
    frame?.(now);
    await undefined;
  }

  const png = await renderDrawingPng(stored);
  const picture = await createImageBitmap(new Blob([png as Uint8Array<ArrayBuffer>]));
  const livePixels = pixelsOnPaper(live.element);
  return {
    ended: !playing,
    growth,
    ink: difference(livePixels, new Uint8ClampedArray(livePixels.length).fill(255)),
    replay: difference(livePixels, pixelsOnPaper(replayed.element)),
    picture: difference(livePixels, pixelsOnPaper(picture)),
    pictureSize: [picture.width, picture.height],
  };
}

Object.assign(window, { compare });
