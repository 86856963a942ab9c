import config from '../../assets/data/inspiration_config.json';
import { fetchShippedDrawing } from '../data/drawings/fetchShippedDrawing';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';
import { inTime } from '../state/waits';
import { appNavigator } from '../ui/navigation/Navigator';
import { showPopup } from '../ui/overlays/showPopup';
import { InspirationIntroDialog } from './InspirationIntroDialog';

/** Milliseconds. The pictures needn't wait longer for their introduction. */
const sampleTimeout = 5000;

/** Shows once how tracing works. Returns whether the player wants to see the pictures. */
export async function showInspirationIntro(): Promise<boolean> {
  const isHere = appNavigator.noteTop();
  const sample = await loadSampleDrawing();
  if (!isHere()) return false;
  // The introduction needs a sample drawing. Without one the pictures open at once.
  if (!sample) return true;
  const log = (step: string) => service(AppAnalytics).logEvent(TrackingEvent.viewInspirationFtue, { step });
  log('show');
  const popup = showPopup<boolean>((dialog) => (
    <InspirationIntroDialog
      drawing={sample}
      onExplore={() => dialog.close(true)}
      onDismiss={() => dialog.close(false)}
    />
  ));
  const wantsMore = (await popup.closed) === true;
  log(wantsMore ? 'click' : 'cancel');
  return wantsMore;
}

async function loadSampleDrawing(): Promise<GameDrawing | undefined> {
  const { drawings } = config;
  const file = drawings[Math.floor(Math.random() * drawings.length)];
  return file ? inTime(sampleTimeout, fetchShippedDrawing(file)).catch(() => undefined) : undefined;
}
