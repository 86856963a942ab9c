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

/** Returns undefined for styles of other sites and for those that could not be loaded. */
function readableRules(sheet: CSSStyleSheet): CSSRuleList | undefined {
  try {
    return sheet.cssRules;
  } catch {
    return undefined;
  }
}

const prepared = new Set<CSSStyleSheet | string>();

/**
 * Renders letters in the fonts of all loaded pages before they are needed, since a phone takes several milliseconds for
 * each new font size. One size at a time, while nothing is moving, so that no animation stutters.
 */
export async function prepareTexts(isWanted = () => true): Promise<void> {
  for (const sheet of [...document.styleSheets]) {
    const rules = prepared.has(sheet) ? undefined : readableRules(sheet);
    if (!rules) continue;
    for (const font of fontsIn(rules)) {
      if (prepared.has(font)) continue;
      await whenStill();
      if (!isWanted()) return;
      prepared.add(font);
      measureText(letters, font);
    }
    prepared.add(sheet);
  }
}
