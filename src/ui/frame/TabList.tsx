import type { CSSProperties, KeyboardEvent, ReactNode } from 'react';
import { playSound } from '../playSound';
import { FitText } from './FitText';
import styles from './TabList.module.css';

export interface Tab<Key extends string> {
  readonly key: Key;
  readonly title: string;
}

export interface TabListProps<Key extends string> {
  /** From `useId`. Spread `tabPanel(id, selected)` on the element below that shows the tab's content. */
  readonly id: string;
  readonly tabs: readonly Tab<Key>[];
  readonly selected: Key;
  readonly onSelect: (key: Key) => void;
  readonly className?: string;
  readonly style?: CSSProperties;
  /** Returns what a tab shows, if that is more than its title. */
  readonly children?: (tab: Tab<Key>) => ReactNode;
}

const tabId = (id: string, key: string) => `${id}-${key}`;
const panelId = (id: string) => `${id}-panel`;

/** Tabs without a look of their own. Keyboards reach them as one stop and switch with the arrow, Home and End keys. */
export function TabList<Key extends string>(props: TabListProps<Key>) {
  const { id, tabs, selected, onSelect, className, style, children } = props;
  const select = (key: Key) => {
    playSound('audio/button_sound.mp3');
    onSelect(key);
  };
  const switchTab = (event: KeyboardEvent) => {
    // With these keys, arrows belong to the browser.
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const place = tabs.findIndex(({ key }) => key === selected);
    const places: Record<string, number> = { ArrowLeft: place - 1, ArrowRight: place + 1, Home: 0, End: -1 };
    const next = places[event.key];
    if (next === undefined) return;
    event.preventDefault();
    const { key } = tabs.at(next % tabs.length)!;
    select(key);
    document.getElementById(tabId(id, key))?.focus();
  };
  return (
    <div className={className} style={style} role="tablist" onKeyDown={switchTab}>
      {tabs.map((tab) => (
        <button
          key={tab.key}
          id={tabId(id, tab.key)}
          type="button"
          className={styles.tab}
          role="tab"
          aria-selected={tab.key === selected}
          aria-controls={panelId(id)}
          tabIndex={tab.key === selected ? 0 : -1}
          onClick={() => select(tab.key)}
        >
          {children ? children(tab) : <FitText>{tab.title}</FitText>}
        </button>
      ))}
    </div>
  );
}

/** Returns the attributes of the element that shows the selected tab's content. */
export const tabPanel = (id: string, selected: string) => ({
  id: panelId(id),
  role: 'tabpanel',
  'aria-labelledby': tabId(id, selected),
});
