import { afterEach, expect, it } from 'vitest';
import { type ModulePage, openModulePage } from './support/modulePage';

let browser: ModulePage | undefined;
afterEach(() => browser?.close());

it('shows the same drawing on the canvas, in the replay and in the picture', async () => {
  browser = await openModulePage('/e2e/drawing/drawingPage.ts');
  for (let seed = 1; seed <= 12; seed++) {
    const result = await browser.page.evaluate(`compare(${seed})`);
    expect(result, `session ${seed}`).toMatchObject({ ended: true, replay: 0, pictureSize: [512, 531] });
    const { growth, picture, ink } = result as { growth: number; picture: number; ink: number };
    // A few pixels may differ: edges get a slightly different shade if only a part of them is painted.
    expect(growth, `open strokes of session ${seed}`).toBeLessThan(0.05);
    expect(picture, `picture of session ${seed}`).toBeLessThan(1);
    expect(ink, `session ${seed} left nothing to compare`).toBeGreaterThan(5);
  }
  // Some browsers return white pixels, so that nobody is tracked by a canvas. That is no picture to show to others.
  await browser.page.evaluate(() => {
    CanvasRenderingContext2D.prototype.getImageData = (_x, _y, width, height) =>
      new ImageData(new Uint8ClampedArray(4 * width * height).fill(255), width);
  });
  await expect(browser.page.evaluate('compare(1)')).rejects.toThrow('keeps secret');
});

it('draws with one finger, ends an interrupted stroke, and keeps strokes in place when the screen turns', async () => {
  browser = await openModulePage('/e2e/drawing/canvasPage.tsx');
  const { page } = browser;
  await page.getByLabel('Drawing canvas').waitFor();
  const devTools = await page.context().newCDPSession(page);
  const touch = (
    type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel',
    ...fingers: [number, number][]
  ) =>
    devTools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map(([x, y], id) => ({ x, y, id })),
    });
  const isInk = (x: number, y: number) => page.evaluate(`isInk(${x}, ${y})`);
  const commands = async () =>
    ((await page.evaluate('commands()')) as string[]).join(' ').replace(/(movePen )+/g, 'movePen ');

  await touch('touchStart', [100, 100]);
  await touch('touchMove', [160, 100]);
  await touch('touchStart', [160, 100], [300, 300]);
  await touch('touchMove', [200, 100], [200, 300]);
  await expect.poll(() => isInk(198, 100)).toBe(true);
  await touch('touchCancel');
  await expect.poll(commands).toBe('penDown movePen penUp');
  expect(await isInk(250, 300)).toBe(false);

  await touch('touchStart', [50, 200]);
  await touch('touchEnd');
  await expect.poll(() => isInk(50, 200)).toBe(true);
  await page.evaluate('show(195)');
  await expect.poll(() => isInk(25, 100)).toBe(true);
  await touch('touchStart', [100, 150]);
  await touch('touchEnd');
  await page.evaluate('show(390)');
  await expect.poll(() => isInk(200, 300)).toBe(true);

  // The other hand taps two tools while the pen goes on.
  const tools = ['Eraser', 'Pencil'].map((name) => page.getByRole('button', { name, exact: true }));
  await touch('touchStart', [50, 200]);
  for (const [at, tool] of tools.entries()) {
    const { x, y } = (await tool.boundingBox())!;
    const tapped: [number, number] = [x + 9, y + 9];
    await touch('touchStart', [50 + 100 * at, 200], tapped);
    await devTools.send('Input.dispatchTouchEvent', {
      type: 'touchEnd',
      touchPoints: [{ x: tapped[0], y: tapped[1], id: 1 }],
    });
    for (let way = 0; way <= 100; way += 10) await touch('touchMove', [50 + 100 * at + way, 200]);
  }
  await touch('touchEnd');
  await expect
    .poll(commands)
    .toMatch(/penDown penUp activateEraser penDown movePen penUp activatePen penDown movePen penUp$/);

  // The hand that holds a stylus touches the canvas first. Some browsers cancel that touch.
  const drawWithPen = async (button: 'left' | 'right') => {
    for (const [type, x] of [
      ['mousePressed', 100] as const,
      ['mouseMoved', 200],
      ['mouseReleased', 200],
    ] as const) {
      const pen = { type, x, y: 100, button, pointerType: 'pen' } as const;
      await devTools.send('Input.dispatchMouseEvent', { ...pen, buttons: button === 'left' ? 1 : 2 });
    }
  };
  await touch('touchStart', [300, 300]);
  await touch('touchCancel');
  await drawWithPen('left');
  await touch('touchStart', [300, 300]);
  await drawWithPen('right');
  await touch('touchEnd');
  await expect.poll(commands).toMatch(/(penDown penUp undoStroke penDown movePen penUp ?){2}$/);
});
