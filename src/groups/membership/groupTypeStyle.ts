import type { CSSProperties } from 'react';
import type { GroupType } from '../../records/enumerations';

/** Public groups are blue, private ones violet. */
export const groupTypeStyle = (type: GroupType): CSSProperties =>
  (type === 'public'
    ? {
        '--type': '#34aaff',
        '--type-text': 'var(--ink-sky)',
        '--type-ground': '#e4f4ff',
        '--field': '#ededf2',
      }
    : {
        '--type': '#6236ff',
        '--type-text': '#6236ff',
        '--type-ground': '#e8e4ff',
        '--field': '#ebeffb',
      }) as CSSProperties;
