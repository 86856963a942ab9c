import './app/olderBrowsers';
import { startUp } from './app/startUp';

if (import.meta.env.DEV && location.pathname.startsWith('/lab/')) {
  void import('./app/lab').then(({ openLab }) => openLab(location));
} else {
  void startUp();
}
