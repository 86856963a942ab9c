import { useEffect, useRef } from 'react';
import { type AdBanner, AdService } from '../../registry/contracts/AdService';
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
    let banner: AdBanner | undefined;
    let isHere = true;
    let isVisible = true;
    // The banner would cover popups, results and pages above this one.
    const follow = () => {
      const isSeen = !place.current?.closest('[inert], [aria-hidden="true"]');
      if (isSeen !== isVisible) banner?.setVisible(isSeen);
      isVisible = isSeen;
    };
    const covers = new MutationObserver(follow);
    void nextPaint().then(() => {
      if (!isHere || !place.current) return;
      if (!alsoForBeginners && service(FtueProgressService).shouldShowDrawTutorial) return;
      banner = service(AdService).showDrawingBanner(place.current.getBoundingClientRect());
      if (!banner) return;
      covers.observe(document, { subtree: true, attributeFilter: ['inert', 'aria-hidden'] });
      follow();
    });
    return () => {
      isHere = false;
      covers.disconnect();
      banner?.remove();
    };
  }, [alsoForBeginners]);
  return <div ref={place} style={{ flex: 1, alignSelf: 'stretch', minHeight: 0 }} />;
}
