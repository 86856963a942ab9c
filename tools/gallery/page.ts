import { groundOf } from './grounds.ts';

export interface Shown {
  name: string;
  width: number;
  height: number;
  size: number;
}

const style = `
  body { margin: 0; padding: 20px; font: 13px/1.3 system-ui, sans-serif; color: #fff; background: #12122f; }
  h1 { font-size: 22px; } h2 { margin: 28px 0 10px; font-size: 17px; }
  nav { position: sticky; top: 0; z-index: 1; display: flex; gap: 8px; padding: 8px 0; background: #12122f; }
  input { padding: 6px 10px; border: 0; border-radius: 8px; font: inherit; }
  section { display: flex; flex-wrap: wrap; gap: 10px; align-items: flex-start; }
  figure { margin: 0; padding: 10px; border-radius: 12px; display: flex; flex-direction: column; justify-content: space-between; gap: 8px; }
  figure > div { display: flex; gap: 14px; align-items: center; justify-content: center; flex: 1; }
  figcaption { font-size: 10px; opacity: .75; overflow-wrap: anywhere; max-width: 400px; }
  img { display: block; flex: none; }
  .night { background: linear-gradient(#2b2668, #45359c); }
  .paper { background: #fff; color: #333; }
  .tray { background: #1b1c3f; }
  .veil { background: #0a0a12; }
  .candy { background: linear-gradient(#ffc334, #fa7f4f); }
  .card { background: linear-gradient(135deg, #f75f93, #edb431); }
  button { padding: 10px 14px; border: 0; border-radius: 10px; color: #fff; background: #34aaff; font: inherit; cursor: pointer; }
  body.frames .still, body:not(.frames) .frame { display: none; }`;

/**
 * Shows every picture at the size of use and three times as large, on its background in the game, and every sound.
 */
export function galleryPage(pictures: Shown[], sounds: string[]): string {
  const figure = ({ name, width, height, size }: Shown) => {
    const image = (zoom: number) =>
      `<img src="/pictures/${name}.svg" width="${width * zoom}" height="${height * zoom}" alt="" loading="lazy">`;
    const kind = /_\d+$/.test(name) && !/img_\d$|bubble_|bg_\d$|small_\d$/.test(name) ? 'frame' : 'still';
    return `<figure class="${groundOf(name)} ${kind}" data-name="${name.toLowerCase()}"><div>${image(1)}${width > 200 ? '' : image(3)}</div><figcaption>${name}<br>${width} x ${height}, ${(size / 1024).toFixed(1)} KB</figcaption></figure>`;
  };
  const total = pictures.reduce((sum, { size }) => sum + size, 0);
  return `<!doctype html><html lang="en"><meta charset="utf-8"><title>Gallery</title><style>${style}</style><body>
<h1>${pictures.length} pictures, ${(total / 1024 / 1024).toFixed(2)} MB compressed; ${sounds.length} sounds</h1>
<nav><input type="search" placeholder="Name" aria-label="Name"><label><input type="checkbox"> Frames of sequences</label></nav>
<h2>Pictures</h2><section>${pictures.map(figure).join('')}</section>
<h2>Sounds</h2><section>${sounds.map((name) => `<button data-sound="${name}">${name.replace(/\.mp3$/, '')}</button>`).join('')}</section>
<script type="module">
const show = () => {
  const wanted = new RegExp(document.querySelector('[type=search]').value || '.', 'i');
  for (const figure of document.querySelectorAll('figure')) figure.hidden = !wanted.test(figure.dataset.name);
  for (const figure of document.querySelectorAll('figure')) figure.style.display = figure.hidden ? 'none' : '';
};
const query = new URLSearchParams(location.search);
document.querySelector('[type=search]').value = query.get('names') ?? '';
document.querySelector('[type=checkbox]').checked = query.has('frames');
document.body.classList.toggle('frames', query.has('frames'));
document.querySelector('[type=search]').addEventListener('input', show);
document.querySelector('[type=checkbox]').addEventListener('change', (event) => document.body.classList.toggle('frames', event.target.checked));
show();
let playing;
document.addEventListener('click', (event) => {
  const name = event.target.dataset?.sound;
  if (!name) return;
  playing?.pause();
  playing = new Audio('/audio/' + name);
  playing.play();
});
</script></body></html>`;
}
