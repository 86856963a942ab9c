import { useSyncExternalStore } from 'react';
import { isTabletLayout } from './units';

const onResize = (render: () => void) => {
  window.addEventListener('resize', render);
  return () => window.removeEventListener('resize', render);
};

/** Renders again when `isTabletLayout` changes, such as on a phone that is unfolded. */
export const useTabletLayout = (): boolean => useSyncExternalStore(onResize, () => isTabletLayout());
