import {
  Component,
  type ReactNode,
  type RefObject,
  Suspense,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { CurrentRenderGate, RenderGate } from '../../state/RenderGate';
import { useStream } from '../../state/useBloc';
import { delayed, inFrameAfter } from '../../state/waits';
import { takeName } from '../overlays/captureFocus';
import { OverlayLayer } from '../overlays/OverlayLayer';
import type { Navigator, PageEntry, Transition } from './Navigator';
import styles from './NavigatorView.module.css';
import { PageKey } from './pageHooks';

/** `leaving`: slides off the page below it. `beneath`: waits until the page that takes its place covers it. */
type Phase = 'here' | 'leaving' | 'beneath';

interface Shown {
  readonly entry: PageEntry;
  readonly phase: Phase;
}

const slideIn: Keyframe[] = [{ transform: 'translateX(100%)' }, { transform: 'none' }];
const fadeIn: Keyframe[] = [{ opacity: 0 }, { opacity: 1 }];
/** How long a page stays visible below the one that slides over it. */
const coverTime = 320;
const timing: KeyframeAnimationOptions = { duration: 300, easing: 'cubic-bezier(0.25, 0.1, 0.25, 1)' };

function playEntrance(element: HTMLElement, transition: Transition, leaving: boolean): Animation | undefined {
  if (transition === 'none') return undefined;
  const calm = window.matchMedia('(prefers-reduced-motion: reduce)').matches;
  const frames = transition === 'fade' || calm ? fadeIn : slideIn;
  return element.animate(frames, {
    ...timing,
    direction: leaving ? 'reverse' : 'normal',
    fill: leaving ? 'forwards' : 'none',
  });
}

interface NavigatorViewProps {
  readonly navigator: Navigator;
  /** Stands in while a page's code arrives. */
  readonly fallback: ReactNode;
  /** A page could not be shown and says so. */
  readonly onPageFailed: () => void;
}

/** Shows the navigator's pages. Covered pages stay alive; a closed one leaves the way it came. */
export function NavigatorView({ navigator, fallback, onPageFailed }: NavigatorViewProps) {
  const stack = useStream(navigator.stack, navigator.stack.value);
  const [parting, setParting] = useState<readonly Shown[]>([]);
  const [former, setFormer] = useState(stack);

  // Noticed while rendering: the page that leaves must not be taken down and built anew for its exit.
  if (former !== stack) {
    setFormer(stack);
    const entry = former.at(-1);
    const now = stack.at(-1);
    if (entry && now && !stack.includes(entry)) {
      setParting((pages) => [...pages, { entry, phase: former.includes(now) ? 'leaving' : 'beneath' }]);
    }
  }

  const partingNow = parting.filter(({ entry }) => !stack.includes(entry));
  const here = stack.map((entry): Shown => ({ entry, phase: 'here' }));
  const shown = [
    ...here.slice(0, -1),
    ...partingNow.filter(({ phase }) => phase === 'beneath'),
    ...here.slice(-1),
    ...partingNow.filter(({ phase }) => phase === 'leaving'),
  ];
  const lowestVisible = stack.findLastIndex((entry) => entry.opaque);
  const coveredBy = (entry: PageEntry) => stack.includes(entry) && stack.indexOf(entry) < lowestVisible;
  return (
    <div className={styles.stack}>
      {shown.map(({ entry, phase }) => (
        <Page
          key={entry.key}
          entry={entry}
          phase={phase}
          covered={coveredBy(entry)}
          still={shown.length === 1}
          fallback={fallback}
          onPageFailed={onPageFailed}
          onGone={() => setParting((pages) => pages.filter((page) => page.entry !== entry))}
        />
      ))}
    </div>
  );
}

interface PageFrameProps extends Shown, Pick<NavigatorViewProps, 'fallback' | 'onPageFailed'> {
  readonly covered: boolean;
  /** The very first page is simply there. */
  readonly still: boolean;
  readonly onGone: () => void;
}

function Page({ entry, phase, covered, still, fallback, onPageFailed, onGone }: PageFrameProps) {
  const frame = useRef<HTMLDivElement>(null);
  const latest = useRef({ entry, still, onGone });
  latest.current = { entry, still, onGone };

  useLayoutEffect(() => {
    const { entry, still } = latest.current;
    const gone = () => latest.current.onGone();
    if (phase === 'beneath') return delayed(coverTime, gone);
    if (!frame.current || (still && phase === 'here')) return;
    const animation = playEntrance(frame.current, entry.transition, phase === 'leaving');
    if (phase === 'leaving') {
      if (animation) animation.onfinish = gone;
      else gone();
    }
    return () => animation?.cancel();
  }, [phase]);

  // The page below stays visible until this one has slid over it.
  const hidden = useDelayedFlag(covered, coverTime);
  usePageFocus(frame, !covered && phase === 'here');
  const [gate] = useState(() => new RenderGate());
  useLayoutEffect(() => gate.setShut(hidden), [gate, hidden]);
  // The same element each time: what happens to other pages is no reason to render this one.
  const content = useMemo(() => entry.content(), [entry]);
  return (
    <main
      ref={frame}
      className={styles.page}
      data-route={entry.name}
      data-covered={hidden || undefined}
      inert={covered || phase !== 'here'}
    >
      <PageKey.Provider value={entry.key}>
        <CurrentRenderGate.Provider value={gate}>
          <PageGuard onFailed={onPageFailed}>
            <Suspense fallback={fallback}>{content}</Suspense>
          </PageGuard>
          <OverlayLayer />
        </CurrentRenderGate.Provider>
      </PageKey.Provider>
    </main>
  );
}

/** A page that comes up takes the focus, unless somebody has it; one that comes back returns it to where it was. */
function usePageFocus(frame: RefObject<HTMLElement | null>, isOnTop: boolean): void {
  const last = useRef<HTMLElement>(null);
  useEffect(() => {
    if (!isOnTop) return;
    return inFrameAfter(coverTime, () => {
      const page = frame.current;
      const isFree = !document.activeElement || document.activeElement === document.body;
      if (!page || !isFree) return;
      takeName(page);
      (last.current?.isConnected ? last.current : page).focus({ preventScroll: true });
    });
  }, [frame, isOnTop]);
  useEffect(() => {
    const remember = ({ target }: FocusEvent) => {
      // A text field would bring its keyboard along.
      last.current = target instanceof HTMLElement && !target.matches('input, textarea') ? target : null;
    };
    const page = frame.current;
    page?.addEventListener('focusin', remember);
    return () => page?.removeEventListener('focusin', remember);
  }, [frame]);
}

function useDelayedFlag(flag: boolean, milliseconds: number): boolean {
  const [isLate, setLate] = useState(flag);
  useEffect(() => {
    if (flag) return delayed(milliseconds, () => setLate(true));
    setLate(false);
  }, [flag, milliseconds]);
  return flag && isLate;
}

/** A page that fails to render says so and offers another try; the pages around it live on. */
class PageGuard extends Component<{ children: ReactNode; onFailed: () => void }, { failed: boolean }> {
  override state = { failed: false };
  private hasTriedAgain = false;

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    reportError(error);
    this.props.onFailed();
  }

  /** Some browsers never fetch a script again that has failed once: only a new start helps there. */
  private readonly tryAgain = () => {
    if (this.hasTriedAgain) return location.reload();
    this.hasTriedAgain = true;
    this.setState({ failed: false });
  };

  override render() {
    if (!this.state.failed) return this.props.children;
    return (
      <div className={styles.failed} role="alert">
        <p>This page could not be shown.</p>
        <button type="button" onClick={this.tryAgain}>
          Try Again
        </button>
      </div>
    );
  }
}
