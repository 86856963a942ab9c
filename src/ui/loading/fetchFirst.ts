import { loadOnce } from '../../state/loadOnce';

const fetchFile = loadOnce(async (address: string) => {
  // The first files come with the page.
  if (document.querySelector(`[href="${address}"]`)) return;
  // Networks that ask for a login answer with their own page, which Chrome takes for an empty style sheet.
  const missing = new Error(`${address} has not arrived`);
  if (!address.endsWith('.css')) {
    const response = await fetch(address);
    const isPage = response.headers.get('content-type')?.includes('html');
    if (!response.ok || isPage) throw missing;
    return void (await response.arrayBuffer());
  }
  const styles = document.createElement('link');
  styles.rel = 'stylesheet';
  styles.href = address;
  await new Promise((resolve) => {
    styles.onload = resolve;
    styles.onerror = resolve;
    document.head.append(styles);
  });
  if (hasRules(styles)) return;
  styles.remove();
  throw missing;
});

function hasRules({ sheet }: HTMLLinkElement): boolean {
  try {
    return Boolean(sheet?.cssRules.length);
  } catch {
    // Chrome gives a style sheet that didn't arrive, too, but nobody may read it.
    return false;
  }
}

/**
 * Every `import()` of the built game runs through this. It imports scripts only once they are in the browser's cache:
 * Chrome up to version 147 never asks again for a script whose import has failed.
 */
export async function fetchFirst<Module>(
  load: () => Promise<Module>,
  files: readonly string[] = [],
): Promise<Module> {
  await Promise.all(files.map((file) => fetchFile(`/${file}`)));
  return load();
}
