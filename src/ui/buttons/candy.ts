import type { CSSProperties } from 'react';

/** Face and lower edge of a candy button. */
export interface ColorPair {
  readonly face: string;
  readonly edge: string;
}

const buttonColors = {
  /** confirm, play, continue */
  primary: { face: 'var(--sky)', edge: 'var(--sky-edge)' },
  /** cancel, quit, give up, not now */
  secondary: { face: 'var(--stone)', edge: 'var(--stone-edge)' },
  /** for actions that can't be undone */
  harmful: { face: 'var(--cherry)', edge: 'var(--cherry-edge)' },
  invite: { face: 'var(--orange)', edge: 'var(--orange-edge)' },
  share: { face: 'var(--share)', edge: 'var(--share-edge)' },
} as const satisfies Record<string, ColorPair>;

export type ButtonRole = keyof typeof buttonColors;

export function candyStyle(color: ButtonRole | ColorPair): CSSProperties {
  const { face, edge } = typeof color === 'string' ? buttonColors[color] : color;
  return { '--face': face, '--edge': edge } as CSSProperties;
}
