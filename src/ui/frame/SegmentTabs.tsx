import type { CSSProperties, ReactNode } from 'react';
import { playSound } from '../playSound';
import { FitText } from './FitText';
import styles from './SegmentTabs.module.css';

interface SegmentTabsProps<Key extends string> {
  readonly tabs: readonly { readonly key: Key; readonly title: string }[];
  readonly selected: Key;
  readonly onSelect: (key: Key) => void;
  /** Returns a badge for the title of a tab that isn't selected. */
  readonly markOf?: (key: Key) => ReactNode;
}

/** Tabs in one strip; the dark part slides to the selected one. */
export function SegmentTabs<Key extends string>({ tabs, selected, onSelect, markOf }: SegmentTabsProps<Key>) {
  const place = {
    '--count': tabs.length,
    '--place': tabs.findIndex(({ key }) => key === selected),
  } as CSSProperties;
  return (
    <div className={styles.tabs} role="tablist" style={place}>
      {tabs.map(({ key, title }) => (
        <button
          key={key}
          type="button"
          role="tab"
          aria-selected={key === selected}
          onClick={() => {
            playSound('audio/button_sound.mp3');
            onSelect(key);
          }}
        >
          <FitText>{title}</FitText>
          {key !== selected && markOf?.(key)}
        </button>
      ))}
    </div>
  );
}
