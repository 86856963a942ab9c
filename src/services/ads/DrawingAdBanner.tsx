import { useEffect, useRef } from 'react';
import { AdService } from '../../registry/contracts/AdService';
import { FtueProgressService } from '../../registry/contracts/FtueProgressService';
import { service } from '../../registry/services';
import { nextPaint } from '../../state/waits';

interface DrawingAdBannerProps {
  /** False keeps the space free while the player still has to be shown the drawing tools. */
  readonly alsoForBeginners?: boolean;
}

/** Fills the free space at the lower edge of a screen, and shows a banner there while the screen is open. */
export function DrawingAdBanner({ alsoForBeginners = false }: DrawingAdBannerProps) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let hide: (() => void) | undefined;
    let isHere = true;
    void nextPaint().then(() => {
      if (!isHere || !place.current) return;
      if (!alsoForBeginners && service(FtueProgressService).shouldShowDrawTutorial) return;
      hide = service(AdService).showDrawingBanner(place.current.getBoundingClientRect());
    });
    return () => {
      isHere = false;
      hide?.();
    };
  }, [alsoForBeginners]);
  return <div ref={place} style={{ flex: 1, alignSelf: 'stretch', minHeight: 0 }} />;
}
