import {
  Component,
  type ComponentProps,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  Suspense,
  type SyntheticEvent,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import type { Release } from '../../state/Disposer';
import { listen } from '../../state/listen';
import { CurrentRenderGate, RenderGate } from '../../state/RenderGate';
import { useStream } from '../../state/useBloc';
import { delayed, inFrameAfter, inNextFrame, inTime } from '../../state/waits';
import { noteAppearance } from '../appearances';
import { ScreenBackground } from '../frame/ScreenBackground';
import { PlainNotice } from '../loading/PlainNotice';
import { reloadGame } from '../loading/reloadGame';
import { useReconnected } from '../loading/useReconnected';
import { takeName } from '../overlays/captureFocus';
import { OverlayLayer } from '../overlays/OverlayLayer';
import type { Navigator, PageEntry, Transition } from './Navigator';
import styles from './NavigatorView.module.css';
import { IsCovered, PageAttempt, PageKey } from './pageHooks';

/**
 * `leaving`: slides out, off the page below it. `beneath`: has been replaced, and stays until the new page covers it.
 */
type Phase = 'here' | 'leaving' | 'beneath';

interface Shown {
  readonly entry: PageEntry;
  readonly phase: Phase;
}

interface Parting extends Shown {
  /** The page that has come in its place. */
  readonly next: PageEntry;
}

const slideIn: Keyframe[] = [{ transform: 'translateX(100%)' }, { transform: 'none' }];
const fadeIn: Keyframe[] = [{ opacity: 0 }, { opacity: 1 }];
/** Milliseconds until a page that opens has taken its place, unless the phone is slow. */
const coverTime = 320;
/** Milliseconds after which a page is covered even if the other one never slides, as in a hidden window. */
const maxCoverTime = 2000;
const timing: KeyframeAnimationOptions = { duration: 300, easing: 'cubic-bezier(0.25, 0.1, 0.25, 1)' };

/** Resolves when the newest page has taken its place. */
let latestEntrance: Promise<unknown> = Promise.resolve();

function playEntrance(element: HTMLElement, transition: Transition, leaving: boolean): Animation | undefined {
  if (transition === 'none') return undefined;
  const calm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  const frames = transition === 'fade' || calm ? fadeIn : slideIn;
  const animation = element.animate(frames, {
    ...timing,
    direction: leaving ? 'reverse' : 'normal',
    fill: leaving ? 'forwards' : 'none',
  });
  if (!leaving) latestEntrance = animation.finished.catch(() => {});
  return animation;
}

interface NavigatorViewProps {
  readonly navigator: Navigator;
  /** Shown while a page's code is loading. */
  readonly fallback: ReactNode;
  /** Called when a page has failed to render. The page shows an error message itself. */
  readonly onPageFailed: () => void;
}

/**
 * Renders the navigator's pages. Covered pages stay mounted; a closed page leaves with its entrance played backwards.
 */
export function NavigatorView({ navigator, fallback, onPageFailed }: NavigatorViewProps) {
  const latest = useStream(navigator.stack, navigator.stack.value);
  // Deferred, so that React builds a page in short pieces, which hold up neither frames nor taps.
  const stack = useDeferredValue(latest);
  // Runs after the effects of the pages, which then handle the back action.
  useEffect(() => {
    navigator.shown = stack;
  }, [navigator, stack]);
  const [parting, setParting] = useState<readonly Parting[]>([]);
  const [former, setFormer] = useState(stack);

  // Done while rendering, so that the closed page stays mounted for its exit and isn't built again.
  if (former !== stack) {
    setFormer(stack);
    const entry = former.at(-1);
    const next = stack.at(-1);
    if (entry && next && !stack.includes(entry)) {
      const phase = former.includes(next) ? 'leaving' : 'beneath';
      // A page whose successor is gone already shows no more, and never says that it has been covered.
      const isShown = (page: Parting) => page.phase === 'leaving' || stack.includes(page.next);
      setParting((pages) => [...pages.filter(isShown), { entry, phase, next }]);
    }
  }

  const partingNow = parting.filter(({ entry }) => !stack.includes(entry));
  // No page may change its place among the others: in a new one, the browser forgets how far it was scrolled.
  const shown = [
    ...stack.flatMap((entry): Shown[] => [
      ...partingNow.filter(({ phase, next }) => phase === 'beneath' && next === entry),
      { entry, phase: 'here' },
    ]),
    ...partingNow.filter(({ phase }) => phase === 'leaving'),
  ];
  return (
    <div className={styles.stack}>
      {shown.map(({ entry, phase }) => (
        <Page
          key={entry.key}
          entry={entry}
          phase={phase}
          covered={stack.slice(0, -1).includes(entry)}
          still={shown.length === 1}
          fallback={fallback}
          onPageFailed={onPageFailed}
          isTop={entry === latest.at(-1)}
          onLeave={stack.length > 1 ? () => navigator.remove(entry.key) : undefined}
          onGone={() => setParting((pages) => pages.filter((page) => page.entry !== entry))}
        />
      ))}
    </div>
  );
}

interface PageFrameProps extends Shown, Pick<NavigatorViewProps, 'fallback' | 'onPageFailed'> {
  readonly covered: boolean;
  /** True for the first page, which appears without an animation. */
  readonly still: boolean;
  /** False as soon as the player leaves the page or opens another one, which React may still be building. */
  readonly isTop: boolean;
  /** Undefined for the only page. */
  readonly onLeave: (() => void) | undefined;
  readonly onGone: () => void;
}

function dropClick(event: MouseEvent): void {
  event.stopPropagation();
  event.preventDefault();
}

const dropTouch = (event: SyntheticEvent) => event.stopPropagation();

/** Keeps taps, swipes and long presses from what the player has left. A list may still be scrolled. */
const deaf = {
  onClickCapture: dropClick,
  onPointerDownCapture: dropTouch,
  onTouchStartCapture: dropTouch,
  // A swipe may have begun before. Also, the page would take this one for the rest of the last one that it knows.
  onTouchMoveCapture: dropTouch,
};

function Page(props: PageFrameProps) {
  const { entry, phase, covered, still, fallback, onPageFailed, isTop, onLeave, onGone } = props;
  const frame = useRef<HTMLDivElement>(null);
  const gone = useEffectEvent(onGone);
  const move = useEffectEvent((phase: Phase) => {
    if (phase === 'beneath') return whenCovered(gone);
    if (!frame.current || (still && phase === 'here')) return;
    const animation = playEntrance(frame.current, entry.transition, phase === 'leaving');
    if (phase === 'leaving') {
      if (animation) animation.onfinish = gone;
      else gone();
    }
    // WebKit sometimes never starts an animation: the page would stay away, or over the one below it.
    const release = delayed(maxCoverTime, () => animation?.finish());
    return () => {
      release();
      animation?.cancel();
    };
  });
  useLayoutEffect(() => move(phase), [phase]);

  // The page below stays visible until another one has slid over it.
  const hidden = useCovered(covered);
  const [gate] = useState(() => new RenderGate());
  // Shut as soon as another page opens. React would begin to build that anew after each render of this one, and if a veil
  // ended now, this page would flash up once more.
  const isBelow = !isTop && phase !== 'leaving';
  useLayoutEffect(() => gate.setShut(isBelow), [gate, isBelow]);
  const isLeft = covered || phase !== 'here';
  // Memoized, so that this page doesn't render when others open or close.
  const content = useMemo(() => entry.content(), [entry]);
  // A veil that has ended goes when the page is hidden. Any other render would end it under a page that slides in.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  const overlays = useMemo(() => <OverlayLayer />, [hidden]);
  return (
    <main
      ref={frame}
      className={styles.page}
      data-route={entry.name}
      data-covered={hidden || undefined}
      aria-hidden={isLeft || undefined}
      // `inert` makes the browser compute the styles of the whole page. While another one opens above it, it is enough that
      // nothing answers to fingers and keys.
      inert={hidden || phase !== 'here'}
      {...(!isTop && deaf)}
    >
      <PageKey.Provider value={entry.key}>
        <CurrentRenderGate.Provider value={gate}>
          <PageGuard onFailed={onPageFailed} onLeave={onLeave}>
            <Suspense fallback={fallback}>
              <IsCovered value={hidden}>{content}</IsCovered>
              <PageFocus frame={frame} isOnTop={!covered && phase === 'here'} />
            </Suspense>
          </PageGuard>
          {overlays}
        </CurrentRenderGate.Provider>
      </PageKey.Provider>
    </main>
  );
}

interface PageFocusProps {
  readonly frame: RefObject<HTMLElement | null>;
  readonly isOnTop: boolean;
}

/**
 * Moves the focus to a page that opens, unless an element has it already. Returning to a page gives the focus back to
 * the element that had it. Stands beside the page's content: before that is loaded, there is no title to announce.
 */
function PageFocus({ frame, isOnTop }: PageFocusProps): null {
  const last = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    // The frame around a new page is known only after this.
    if (isOnTop) queueMicrotask(() => frame.current && noteAppearance(frame.current));
  }, [frame, isOnTop]);
  useEffect(() => {
    if (!isOnTop) return;
    return inFrameAfter(coverTime, () => {
      const page = frame.current;
      const focused = document.activeElement;
      // The page below, or something on it, keeps the focus until now.
      const isFree = focused === document.body || focused?.closest('[data-route][aria-hidden]');
      if (!page || !isFree) return;
      takeName(page);
      last.current?.focus({ preventScroll: true });
      // That element may be gone, or lie under a banner.
      if (!page.contains(document.activeElement)) page.focus({ preventScroll: true });
    });
  }, [frame, isOnTop]);
  useEffect(() => {
    const remember = ({ target }: FocusEvent) => {
      // Focusing a text field again would open the keyboard.
      last.current = target instanceof HTMLElement && !target.matches('input, textarea') ? target : null;
    };
    return listen(frame.current!, { focusin: remember });
  }, [frame]);
  return null;
}

/**
 * Runs the action when a page that opens now has slid over the others. On a slow phone its slide begins late, as its
 * first frame has to be painted before.
 */
function whenCovered(action: () => void): Release {
  let isWanted = true;
  inNextFrame(async () => {
    await inTime(maxCoverTime, latestEntrance);
    if (isWanted) action();
  });
  return () => {
    isWanted = false;
  };
}

function useCovered(covered: boolean): boolean {
  const [isLate, setLate] = useState(covered);
  useEffect(() => {
    if (covered) return whenCovered(() => setLate(true));
    setLate(false);
  }, [covered]);
  return covered && isLate;
}

interface PageGuardProps {
  readonly children: ReactNode;
  readonly onFailed: () => void;
  readonly onLeave: (() => void) | undefined;
}

/**
 * Shows an error message with a retry button when a page fails to render, so that the other pages stay usable. Retries
 * by itself when the connection is back, since the page's code may not have arrived.
 */
class PageGuard extends Component<PageGuardProps, { failed: boolean; attempt: object }> {
  override state = { failed: false, attempt: {} };
  private hasTriedAgain = false;

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    reportError(error);
    this.props.onFailed();
  }

  private readonly showAgain = () => {
    this.hasTriedAgain = navigator.onLine;
    this.setState({ failed: false, attempt: {} });
  };

  /** Reloads the whole game on the second try with a connection: more than this page may be broken. */
  private readonly tryAgain = async (isNeeded: () => boolean) => {
    const isReloading = this.hasTriedAgain && (await reloadGame(isNeeded));
    if (!isReloading && isNeeded()) this.showAgain();
  };

  override render() {
    const { failed, attempt } = this.state;
    if (!failed) return <PageAttempt value={attempt}>{this.props.children}</PageAttempt>;
    return <FailedPage onReconnected={this.showAgain} onRetry={this.tryAgain} onLeave={this.props.onLeave} />;
  }
}

interface FailedPageProps extends Pick<PageGuardProps, 'onLeave'> {
  readonly onReconnected: () => void;
  readonly onRetry: ComponentProps<typeof PlainNotice>['onRetry'];
}

function FailedPage({ onReconnected, onRetry, onLeave }: FailedPageProps) {
  useReconnected(true, onReconnected);
  return (
    <ScreenBackground className={styles.failed}>
      <PlainNotice text="This page could not be shown." onRetry={onRetry}>
        {onLeave && (
          <button type="button" onClick={onLeave}>
            Back
          </button>
        )}
      </PlainNotice>
    </ScreenBackground>
  );
}
