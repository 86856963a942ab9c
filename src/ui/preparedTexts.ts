import { whenStill } from '../state/waits';
import { measureText, scaleToScreen } from './units';

const letters = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 ';
const usualWeight = 400;
const designPixels = /^calc\(([\d.]+) ?\* ?var\(--u\)\)$/;

/** Returns the fonts of these styles, such as "800 24px Game". */
function* fontsIn(rules: CSSRuleList): Iterable<string> {
  for (const rule of rules) {
    if (rule instanceof CSSStyleRule) {
      const { fontSize, fontWeight } = rule.style;
      const size = Number(designPixels.exec(fontSize)?.[1]);
      if (size) yield `${fontWeight || usualWeight} ${scaleToScreen(size)}px Game`;
    }
    if ('cssRules' in rule) yield* fontsIn(rule.cssRules as CSSRuleList);
  }
}

const prepared = new Set<CSSStyleSheet | string>();

/**
 * Renders letters in the fonts of all loaded pages before they are needed, since a phone takes several milliseconds for
 * each new font size. One size at a time, while nothing is moving, so that no animation stutters.
 */
export async function prepareTexts(isWanted = () => true): Promise<void> {
  const sheets = [...document.styleSheets].filter(({ href }) => !href || href.startsWith(location.origin));
  for (const sheet of sheets) {
    if (prepared.has(sheet)) continue;
    for (const font of fontsIn(sheet.cssRules)) {
      if (prepared.has(font)) continue;
      await whenStill();
      if (!isWanted()) return;
      prepared.add(font);
      measureText(letters, font);
    }
    prepared.add(sheet);
  }
}
