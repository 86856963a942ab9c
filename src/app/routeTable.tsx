import { type ComponentType, createElement, lazy, type ReactNode, useContext } from 'react';
import { inTime } from '../state/waits';
import { loadPart } from '../ui/loading/reloadGame';
import type { PageDefinition, PageEntry, PageProps, RouteName, Routes } from '../ui/navigation/Navigator';
import { PageAttempt } from '../ui/navigation/pageHooks';
import { preloadInTurn, preloadPictures } from '../ui/pictures/picture';
import { pages } from './pages';
import styles from './unknownRoute.module.css';

type PageComponent = ComponentType<PageProps<RouteName>>;

interface Known {
  readonly component: PageComponent;
  /** The try to show a page in which its code could not be loaded. */
  failedIn?: symbol | undefined;
}

const components = new Map<string, Known>();
/** Pages whose code is loaded. */
const fetched = new Map<string, PageComponent>();

/** Builds the page entry of a route with its arguments. */
export function buildRoute(name: string, args: readonly unknown[]): Omit<PageEntry, 'key' | 'finish'> {
  const page = (pages as Partial<Record<string, PageDefinition>>)[name];
  const { transition = 'slide' as const, swipeBack } = page ?? {};
  const place = { name, transition, swipeBack };
  if (!page) return { ...place, content: () => <UnknownRoute name={name} /> };
  const typedArgs = args as Routes[RouteName];
  page.onOpen?.(typedArgs);
  return { ...place, content: (): ReactNode => <RoutePage name={name} page={page} args={typedArgs} /> };
}

interface RoutePageProps extends PageProps<RouteName> {
  readonly name: string;
  readonly page: PageDefinition;
}

function RoutePage({ name, page, args }: RoutePageProps) {
  return createElement(componentOf(name, page, useContext(PageAttempt)), { args });
}

function componentOf(name: string, page: PageDefinition, attempt: symbol | undefined): PageComponent {
  const known = components.get(name);
  // A lazy component that failed to load stays broken. It shows the error in this attempt; the next one has a new one.
  if (known && (!known.failedIn || known.failedIn === attempt)) return known.component;
  const made: Known = {
    // A lazy component renders an empty page first, even if its code is loaded already.
    component: fetched.get(name) ?? lazyComponent(page, () => (made.failedIn = attempt)),
  };
  components.set(name, made);
  return made.component;
}

/** Milliseconds. Then a page appears even without its pictures. */
const longestPictureWait = 2000;

async function loadWhole({ load, pictures = () => [] }: PageDefinition) {
  const [page] = await Promise.all([load(), inTime(longestPictureWait, preloadPictures(pictures()))]);
  return page;
}

function lazyComponent(page: PageDefinition, onFailed: () => void): PageComponent {
  return lazy(() =>
    loadPart(() => loadWhole(page)).catch((error: unknown) => {
      onFailed();
      throw error;
    }),
  ) as PageComponent;
}

function UnknownRoute({ name }: { name: string }) {
  return <div className={styles.unknown}>No route defined for {name}</div>;
}

/** Loads a page in advance, so that it opens without a wait. */
export async function preloadPage(name: RouteName): Promise<void> {
  try {
    const { load, pictures = () => [] } = pages[name];
    const [page] = await Promise.all([load(), preloadInTurn(pictures(), { atATime: 3 })]);
    fetched.set(name, page.default as PageComponent);
  } catch {
    // Loaded again when the page is opened.
  }
}
