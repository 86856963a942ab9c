import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { launchBrowser } from '../../e2e/support/launchBrowser';

const images = new URL('../../assets/images/', import.meta.url);
const drawing = (name: string) => readFileSync(new URL(`${name}.svg`, images), 'utf8');

/** Drawing and style of each picture, by the beginning of its file name. */
const paintings: readonly (readonly [start: string, svg: string, style: string])[] = [
  // The launcher crops the picture to its own shape.
  ['ic_launcher_foreground', drawing('pencilo-avatar'), 'svg { scale: 0.66; overflow: visible }'],
  ['ic_launcher_round', drawing('pencilo-avatar'), 'svg { border-radius: 50% }'],
  ['ic_launcher', drawing('pencilo-avatar'), 'svg { border-radius: 20% }'],
  ['AppIcon', drawing('pencilo-avatar'), ''],
  ['splash', drawing('launch_picture'), 'svg { overflow: visible }'],
];

/** Replaces the icons and launch pictures of a new project, keeping the size of each. */
export async function paintPictures(project: string): Promise<void> {
  const files = readdirSync(project, { recursive: true, encoding: 'utf8' }).filter((file) =>
    file.endsWith('.png'),
  );
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    for (const file of files) {
      const painting = paintings.find(([start]) => basename(file).startsWith(start));
      if (!painting) continue;
      const [, svg, style] = painting;
      const path = join(project, file);
      // Width and height follow after the first 16 bytes of a PNG.
      const old = readFileSync(path);
      await page.setViewportSize({ width: old.readUInt32BE(16), height: old.readUInt32BE(20) });
      await page.setContent(
        `<style>body { margin: 0 } svg { display: block; width: 100vw; height: 100vh } ${style}</style>${svg}`,
      );
      writeFileSync(path, await page.screenshot({ omitBackground: true }));
    }
  } finally {
    await browser.close();
  }
}
