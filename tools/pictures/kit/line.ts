import { createRequire } from 'node:module';
import type { Art } from './svg.ts';

const { icons, aliases } = createRequire(import.meta.url)('@iconify-json/lucide/icons.json') as {
  icons: Record<string, { body: string }>;
  aliases: Record<string, { parent: string }>;
};

export interface LineStyle {
  /** Thickness in twenty-fourths of the icon's side. The game's icons never have less than 3. */
  thickness?: number;
  fill?: string;
}

/** Returns an icon of the line set with the game's thick round stroke. */
export function line(name: string, colour = '#fff', { thickness = 3, fill = 'none' }: LineStyle = {}): Art {
  const icon = icons[name] ?? icons[aliases[name]?.parent ?? ''];
  if (!icon) throw new Error(`The line set has no "${name}"`);
  const shapes = icon.body.replace(
    /\s(stroke|fill|stroke-width|stroke-linecap|stroke-linejoin)="[^"]*"/g,
    '',
  );
  return {
    x: 0,
    y: 0,
    width: 24,
    height: 24,
    body: `<g fill="${fill}" stroke="${colour}" stroke-width="${thickness}" stroke-linecap="round" stroke-linejoin="round">${shapes}</g>`,
  };
}
