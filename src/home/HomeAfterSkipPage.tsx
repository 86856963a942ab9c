import type { PageProps } from '../ui/navigation/Navigator';
import HomePage from './HomePage';

/** Home for a player who has skipped the practice game. */
export default function HomeAfterSkipPage({ args: [tab] }: PageProps<'homeAfterFtueSkip'>) {
  return <HomePage args={[tab, false]} />;
}
