import { useEffect, useRef } from 'react';
import { AdService } from '../../registry/contracts/AdService';
import { service } from '../../registry/services';
import { nextPaint } from '../../state/waits';

/** Fills the free space at the lower edge of a screen, and shows a banner there while the screen is open. */
export function DrawingAdBanner() {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let hide: (() => void) | undefined;
    let isHere = true;
    void nextPaint().then(() => {
      if (isHere && place.current)
        hide = service(AdService).showDrawingBanner(place.current.getBoundingClientRect());
    });
    return () => {
      isHere = false;
      hide?.();
    };
  }, []);
  return <div ref={place} style={{ flex: 1, alignSelf: 'stretch', minHeight: 0 }} />;
}
