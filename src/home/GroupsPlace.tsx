import { type ComponentType, useCallback, useEffect, useState } from 'react';
import { Rooms } from '../registry/contracts/Rooms';
import { service } from '../registry/services';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './GroupsPlace.module.css';

/** The groups come when their tab is first opened. */
export function GroupsPlace() {
  const [tab, setTab] = useState<{ Page: ComponentType } | 'failed'>();
  const load = useCallback(async () => {
    setTab(undefined);
    try {
      const [page] = await Promise.all([
        import('../groups/membership/GroupsTab'),
        service(Rooms).open('groups'),
      ]);
      setTab({ Page: page.default });
    } catch (error) {
      console.error('The groups could not be loaded', error);
      setTab('failed');
    }
  }, []);
  useEffect(() => void load(), [load]);
  if (typeof tab === 'object') return <tab.Page />;
  return (
    <div className={styles.waiting}>
      {tab ? (
        <SoundButton onTap={load}>Something went wrong. Tap to try again.</SoundButton>
      ) : (
        <LoadingSpinner />
      )}
    </div>
  );
}
