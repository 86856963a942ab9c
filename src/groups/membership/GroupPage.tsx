import type { ReactNode } from 'react';
import { PageHeader } from '../../ui/frame/PageHeader';
import { GroupBackground } from '../../ui/frame/ScreenBackground';
import { picture } from '../../ui/pictures/picture';
import styles from './GroupPage.module.css';

interface GroupPageProps {
  readonly title: string;
  readonly subtitle?: string;
  /** Shown at the right end of the header. */
  readonly action?: ReactNode;
  /** Shows the town at the lower edge. Pages with long lists leave it out. */
  readonly hasTown?: boolean;
  /** Shown behind everything else. */
  readonly backdrop?: ReactNode;
  /** Shown above the scrolling column. */
  readonly over?: ReactNode;
  readonly children: ReactNode;
}

/** Layout of pages about groups: a header and a scrolling column. */
export function GroupPage(props: GroupPageProps) {
  const { title, subtitle, action, hasTown, backdrop, over, children } = props;
  return (
    <GroupBackground className={styles.page}>
      {hasTown && (
        <div className={styles.town} style={{ backgroundImage: `url("${picture('groups/group_town')}")` }} />
      )}
      {backdrop}
      <PageHeader title={title} subtitle={subtitle}>
        {action}
      </PageHeader>
      <div className={styles.body}>
        <div className={styles.column}>{children}</div>
      </div>
      {over}
    </GroupBackground>
  );
}
