import { type ComponentType, useEffect, useState } from 'react';
import { type RoomName, Rooms } from '../registry/contracts/Rooms';
import { service } from '../registry/services';
import { OnItsWay } from '../ui/loading/OnItsWay';

interface RoomTabProps {
  readonly room: RoomName;
  readonly load: () => Promise<ComponentType>;
}

/** A tab whose code and services come when it is first opened. */
export function RoomTab({ room, load }: RoomTabProps) {
  const [page, setPage] = useState<{ readonly Page: ComponentType } | 'failed'>();
  const [attempt, setAttempt] = useState(1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads once
  useEffect(() => {
    let isHere = true;
    Promise.all([load(), service(Rooms).open(room)])
      .then(([Page]) => isHere && setPage({ Page }))
      .catch((error) => {
        console.error(`The ${room} could not be opened`, error);
        if (isHere) setPage('failed');
      });
    return () => {
      isHere = false;
    };
  }, [attempt]);

  if (page && page !== 'failed') return <page.Page />;
  const tryAgain = () => {
    setPage(undefined);
    setAttempt(attempt + 1);
  };
  return <OnItsWay failure={page && 'This could not be opened. Is there a connection?'} onRetry={tryAgain} />;
}
