import { Capacitor } from '@capacitor/core';
import { type PointerEvent, type ReactNode, useContext, useRef } from 'react';
import { appNavigator } from '../navigation/Navigator';
import { useBackHandler } from '../navigation/pageHooks';
import { CurrentOverlay } from '../overlays/overlays';
import { useClose } from '../overlays/useClose';

/** Pixels between two moves of the finger that make a swipe. */
const swipe = 20;

interface BackGuardProps {
  readonly children: ReactNode;
  /** What the screen does on back. Without it the screen closes; the last one gives way to home. */
  readonly onBack?: () => void;
}

/** Takes over the back action of a screen or popup; on iPhones a swipe to the right or down is one too. */
export function BackGuard({ children, onBack }: BackGuardProps) {
  const goBack = useGoBack(onBack);
  useBackHandler(() => {
    goBack();
    return true;
  });
  const swipeHandlers = useSwipe(goBack);
  return (
    <div style={{ display: 'contents' }} {...swipeHandlers}>
      {children}
    </div>
  );
}

function useGoBack(onBack?: () => void): () => void {
  const close = useClose();
  const inPopup = useContext(CurrentOverlay) !== undefined;
  return onBack ?? (() => (inPopup || appNavigator.stack.value.length > 1 ? close() : goHome()));
}

const goHome = () => void appNavigator.replaceAll('/home', [0, false]);

function useSwipe(onSwipe: () => void) {
  const last = useRef<{ x: number; y: number } | undefined>(undefined);
  if (Capacitor.getPlatform() !== 'ios') return {};
  const end = () => {
    last.current = undefined;
  };
  return {
    // A stroke of the pen is no swipe.
    onPointerDown: ({ target, clientX, clientY }: PointerEvent) => {
      last.current =
        target instanceof Element && target.closest('canvas') ? undefined : { x: clientX, y: clientY };
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      const from = last.current;
      if (!from) return;
      last.current = { x: clientX, y: clientY };
      if (clientX - from.x <= swipe && clientY - from.y <= swipe) return;
      // Once for each touch, however far it goes.
      end();
      onSwipe();
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
