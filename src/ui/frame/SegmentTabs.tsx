import type { CSSProperties, ReactNode } from 'react';
import { FitText } from './FitText';
import styles from './SegmentTabs.module.css';
import { TabList, type TabListProps } from './TabList';

interface SegmentTabsProps<Key extends string>
  extends Pick<TabListProps<Key>, 'id' | 'tabs' | 'selected' | 'onSelect'> {
  /** Returns a badge for the title of a tab that isn't selected. */
  readonly markOf?: (key: Key) => ReactNode;
}

/** Tabs in one strip; the dark part slides to the selected one. */
export function SegmentTabs<Key extends string>({ markOf, ...list }: SegmentTabsProps<Key>) {
  const { tabs, selected } = list;
  const place = {
    '--count': tabs.length,
    '--place': tabs.findIndex(({ key }) => key === selected),
  } as CSSProperties;
  return (
    <TabList {...list} className={styles.tabs} style={place}>
      {({ key, title }) => (
        <>
          <FitText>{title}</FitText>
          {key !== selected && markOf?.(key)}
        </>
      )}
    </TabList>
  );
}
