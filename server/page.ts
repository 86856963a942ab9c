import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basePath } from '../src/backend/shared/protocol';

const fontFile = '@fontsource-variable/nunito/files/nunito-latin-wght-normal.woff2';
export const fontPath = '/font.woff2';
const doodles = readFileSync(new URL('../assets/images/page-doodles.svg', import.meta.url), 'base64');
export const readFont = () => readFileSync(createRequire(import.meta.url).resolve(fontFile));

/**
 * Returns the HTML of one of the backend's own pages. The game shows them in a frame, so forms are sent without
 * loading a new page. That would add an entry to the game's history, and its Back button would do nothing once.
 */
export function page(title: string, body: string): string {
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>
  @font-face { font-family: Nunito; font-weight: 200 1000; src: url("${basePath}${fontPath}") format("woff2"); }
  body { font: 500 16px/1.4 Nunito, ui-rounded, system-ui, sans-serif; max-width: 480px; min-height: 100vh; box-sizing: border-box;
    margin: 0 auto; padding: 0 20px 40px; color: #4b4d6d; }
  html { background: #f7f7ff url("data:image/svg+xml;base64,${doodles}") center 150px / 390px; }
  h1 { margin: 0 calc(50% - 50vw) 20px; padding: 28px calc(var(--side) + 24px) 24px; border-radius: 0 0 28px 28px;
    background: linear-gradient(#1e1e46, #45359c); box-shadow: 0 4px #2f2280; color: #fff; font-size: 26px; font-weight: 900; line-height: 1.2; }
  h2 { margin: 0 0 4px; color: #1b1a3a; font-size: 18px; font-weight: 900; line-height: 22px; }
  /*
   * The header is as wide as the window, its text as wide as the column. Inside the game, the game shows the title
   * itself.
   */
  .opening, h1 { --side: max(0px, 50vw - 240px); }
  .opening, h1:has(+ .opening) { margin: 0 calc(50% - 50vw); }
  h1:has(+ .opening) { padding: 16px 20px; border-radius: 0; background: #1e1e46; box-shadow: none; font-size: 22px; font-weight: 800; text-align: center; }
  .inside :is(h1:has(+ .opening), .further), html:not(.inside) .contact { display: none; }
  .opening { position: relative; display: flex; align-items: center; box-sizing: border-box; height: 118px; margin-bottom: 20px;
    padding: 0 calc(var(--side) + 20px) 24px calc(var(--side) + 148px); overflow: hidden; border-radius: 0 0 28px 28px;
    background: linear-gradient(#1e1e46, #45359c); box-shadow: 0 4px #2f2378; color: #fff; font-size: 18px; font-weight: 800; line-height: 23px; text-wrap: balance; }
  .opening img { position: absolute; top: 4px; left: calc(var(--side) + 22px); width: 112px; }
  section { display: flex; gap: 13px; margin: 14px 0; padding: 14px 16px 16px 12px; border-radius: 18px; background: #fff;
    box-shadow: 0 4px #afb7eb, 0 10px 20px rgb(30 30 90 / 0.12); font-size: 15px; font-weight: 600; line-height: 20px; }
  section img { flex: none; width: 46px; height: 46px; }
  section p { margin: 0; text-wrap: pretty; }
  .contact { margin: 20px 0 70px; font-size: 15px; font-weight: 700; text-align: center; }
  .contact button { width: 250px; margin: 10px auto 0; padding: 11px; font-size: 21px; font-weight: 800; }
  .further { margin: 20px 0; font-size: 15px; font-weight: 700; text-align: center; }
  .further a { color: #1a66b6; font-weight: 800; }
  label { display: block; margin: 16px 0; font-weight: 600; }
  input:not([type=checkbox]) { display: block; box-sizing: border-box; width: 100%; margin-top: 6px; padding: 12px;
    font: inherit; border: 2px solid #c9d3e6; border-radius: 12px; }
  fieldset { border: 2px solid #c9d3e6; border-radius: 12px; margin: 16px 0; max-height: 40vh; overflow: auto; }
  .choice { margin: 8px 0; font-weight: 400; }
  button, .button { display: block; box-sizing: border-box; width: 100%; text-align: center;
    text-decoration: none; margin: 12px 0; padding: 14px; font: inherit; font-weight: 700; border: 0;
    border-radius: 14px; background: #34aaff; box-shadow: 0 3px #2479ce; color: #fff; cursor: pointer; }
  button.harmful { background: #d74747; box-shadow: 0 3px #a22828; }
  button.quiet { background: #e6ecf7; box-shadow: 0 3px #c9d3e6; color: #23304a; }
</style>
<script>if (self !== top) document.documentElement.className = 'inside';</script>
<h1>${escapeHtml(title)}</h1>
${body}
<script>
  document.addEventListener('submit', async (event) => {
    event.preventDefault();
    const body = new URLSearchParams(new FormData(event.target, event.submitter));
    const answer = await fetch(location.href, { method: 'POST', body }).then((sent) => sent.text(), () => '');
    if (!answer) return alert('That did not get through. Please try again.');
    document.open();
    document.write(answer);
    document.close();
  });
</script>
</html>`;
}

const entities: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => entities[character]!);
}
