import { useMemo } from 'react';
import { useOwnPlayer } from '../profile/usePlayer';
import { isRiddle } from '../records/events/EventRecord';
import { EventsService } from '../registry/contracts/EventsService';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { HeaderCoinBalance } from '../ui/coins/HeaderCoinBalance';
import { PageHeader } from '../ui/frame/PageHeader';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { picture } from '../ui/pictures/picture';
import styles from './EventsTabScreen.module.css';
import { EventTabCard } from './EventTabCard';

/** Shows the current events as large cards. */
export function EventsTabScreen({ hasBack = false }: { readonly hasBack?: boolean }) {
  const events = useMemo(() => service(EventsService).entries, []);
  const entries = useStream(events, undefined);
  const { user } = useOwnPlayer();
  return (
    <div className={styles.page}>
      <PageHeader title="EVENTS" hasBack={hasBack}>
        <HeaderCoinBalance />
      </PageHeader>
      {!entries && <LoadingSpinner />}
      {entries?.length === 0 && (
        <img className={styles.none} src={picture('events_coming_soon')} alt="New events are coming soon" />
      )}
      <div className={styles.list}>
        {entries?.map((entry) => (
          <div key={entry.event.id} className={isRiddle(entry.event) ? styles.riddle : styles.rush}>
            <EventTabCard entry={entry} playerLevel={user.level ?? 0} />
          </div>
        ))}
      </div>
    </div>
  );
}
