import { createRoot } from 'react-dom/client';
import '../../src/ui/global.css';
import { delayMilliseconds } from '../../src/state/waits';
import { whileWaiting } from '../../src/ui/loading/showWaiting';
import { appNavigator } from '../../src/ui/navigation/Navigator';
import { NavigatorView } from '../../src/ui/navigation/NavigatorView';
import { OverlayHost } from '../../src/ui/overlays/OverlayHost';

/** Takes many frames to build. */
function LargePage({ parts = 20 }) {
  const end = performance.now() + 10;
  while (performance.now() < end);
  return parts > 0 && <LargePage parts={parts - 1} />;
}

const openLater = () =>
  whileWaiting(async () => {
    await delayMilliseconds(300);
    void appNavigator.pushPage(() => <LargePage />);
  });

void appNavigator.pushPage(() => (
  <button type="button" onClick={openLater} onTouchMove={() => (document.title = 'swiped')}>
    Open
  </button>
));
createRoot(document.body.appendChild(document.createElement('div'))).render(
  <OverlayHost>
    <NavigatorView navigator={appNavigator} fallback={null} onPageFailed={() => {}} />
  </OverlayHost>,
);
