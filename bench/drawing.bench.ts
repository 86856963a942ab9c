import { openModulePage } from '../e2e/support/modulePage';
import { ByteBuffer } from '../src/records/ByteBuffer';
import { decodeDrawingText, encodeDrawingCommands } from '../src/records/drawingStream';
import { drawForAMinute } from './drawForAMinute';
import type { Report } from './run';

const milliseconds = (value: number) => `${value.toFixed(1)} ms`;

function lowerQuartile(work: () => unknown): number {
  const times = Array.from({ length: 41 }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  // The first quartile, since other programs on the computer slow down some of the runs.
  return times.sort((a, b) => a - b)[10]!;
}

export async function run(report: Report): Promise<void> {
  const { drawing, moves } = drawForAMinute();
  const text = encodeDrawingCommands(drawing.commands);
  const size = ByteBuffer.fromBase64(text).length / 1000;
  report(`a minute of drawing, ${moves} moves, packed`, `${size.toFixed(1)} KB`, 'at most 20 KB', size <= 20);
  const encoding = lowerQuartile(() => encodeDrawingCommands(drawing.commands));
  report('packing it', milliseconds(encoding), 'under 5 ms', encoding < 5);
  const decoding = lowerQuartile(() => decodeDrawingText(text));
  report('unpacking it', milliseconds(decoding), 'under 5 ms', decoding < 5);

  const { page, close } = await openModulePage('/bench/drawingPage.ts');
  try {
    const ratio = (await page.evaluate('outlineRatio()')) as number;
    report(
      'outline of 500 points, beside perfect-freehand',
      `${ratio.toFixed(2)} x`,
      'at most 1 x',
      ratio <= 1,
    );

    // Simulates a slow phone.
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    // Measured before the pen moves, since these cause much garbage collection.
    const picture = (await page.evaluate('picture()')) as { time: number; longest: number };
    const pen = (await page.evaluate('penMoves()')) as { slowest95: number; ratio: number };
    report(
      'a pen move over 400 strokes, 95 of 100',
      milliseconds(pen.slowest95),
      'under 4 ms',
      pen.slowest95 < 4,
    );
    report('the same, beside an empty board', `${pen.ratio.toFixed(2)} x`, 'at most 1.2 x', pen.ratio <= 1.2);
    const long = (await page.evaluate('longStroke()')) as number;
    report(
      'a pen move in the 60th second of one stroke, 95 of 100',
      milliseconds(long),
      'under 4 ms',
      long < 4,
    );
    report('picture of the minute', milliseconds(picture.time), 'under 150 ms', picture.time < 150);
    const held = picture.longest ? milliseconds(picture.longest) : 'under 50 ms';
    report('the longest that it holds the screen', held, 'at most 50 ms', picture.longest <= 50);
  } finally {
    await close();
  }
}
