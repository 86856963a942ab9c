import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { composePictures, lastMade, output } from '../pictures/compose.ts';
import { galleryPage } from './page.ts';

const audio = fileURLToPath(new URL('../../assets/audio/', import.meta.url));
const sounds = () => (existsSync(audio) ? readdirSync(audio).filter((name) => name.endsWith('.mp3')) : []);
const pictureNames = () => Object.keys(lastMade().drawings);
const port = Number(process.env.PORT ?? 4179);

/** Serves only files that it has listed itself. */
createServer(async (request, response) => {
  const path = decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname);
  const send = (type: string, content: string | Buffer) => {
    response.setHeader('Content-Type', type);
    response.end(content);
  };
  const picture = pictureNames().find((name) => path === `/pictures/${name}.svg`);
  const sound = sounds().find((name) => path === `/audio/${name}`);
  if (picture) return send('image/svg+xml', readFileSync(join(output, `${picture}.svg`)));
  if (sound) return send('audio/mpeg', readFileSync(join(audio, sound)));
  if (path !== '/') {
    response.statusCode = 404;
    return response.end();
  }
  await composePictures(console.log);
  const pictures = pictureNames().map((name) => {
    const file = readFileSync(join(output, `${name}.svg`), 'utf8');
    const side = (attribute: string) =>
      Number(new RegExp(`<svg[^>]* ${attribute}="([\\d.]+)"`).exec(file)?.[1]);
    return { name, width: side('width'), height: side('height'), size: gzipSync(file).length };
  });
  send('text/html; charset=utf-8', galleryPage(pictures, sounds()));
})
  .on('error', ({ message }) => {
    console.error(`The gallery can’t open: ${message}. Choose another port: PORT=8080 npm run gallery`);
    process.exit(1);
  })
  .listen(port, 'localhost', () => console.log(`The gallery is open at http://localhost:${port}`));
