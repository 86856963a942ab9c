import type { RouteTable } from '../ui/navigation/Navigator';

/** Every route with its page. */
export const pages: Partial<RouteTable> = {
  '/loading': { load: () => import('../account/LoadingScreen'), transition: 'none' },
};
