import { type ComponentType, createElement, lazy, type ReactNode, useContext } from 'react';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { service } from '../registry/services';
import { inTime } from '../state/waits';
import { loadPart } from '../ui/loading/reloadGame';
import type { PageDefinition, PageEntry, PageProps, RouteName, Routes } from '../ui/navigation/Navigator';
import { PageAttempt } from '../ui/navigation/pageHooks';
import { loadSmallPictures, preloadInTurn, preloadPictures } from '../ui/pictures/picture';
import { pages } from './pages';
import styles from './unknownRoute.module.css';

type PageComponent = ComponentType<PageProps<RouteName>>;

/** Pages whose code is loaded. */
const loaded = new Map<string, PageComponent>();
/** The component of each attempt to show a page. One whose code was still to be loaded stays, and so does its state. */
const components = new WeakMap<object, PageComponent>();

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

function componentOf(name: string, page: PageDefinition, attempt: object): PageComponent {
  // A lazy component renders an empty page first, even if its code is loaded already.
  const component = components.get(attempt) ?? readyComponent(name, page) ?? lazyComponent(name, page);
  components.set(attempt, component);
  return component;
}

/** A page's code stays when the player signs out, but the next player has features of their own. */
function readyComponent(name: string, { feature }: PageDefinition): PageComponent | undefined {
  return !feature || service(FeatureLoader).isOpen(feature) ? loaded.get(name) : undefined;
}

async function loadPage({ load, feature }: PageDefinition): ReturnType<PageDefinition['load']> {
  // Before the sign-in there are no features, but the page's code can be loaded in advance.
  const page = await load();
  if (feature) await service(FeatureLoader).open(feature);
  return page;
}

/** Milliseconds. Then a page appears even without its pictures. */
const longestPictureWait = 2000;

function lazyComponent(name: string, definition: PageDefinition): PageComponent {
  const { pictures = () => [], smallPictures = [] } = definition;
  return lazy(async () => {
    const preloads = Promise.all([preloadPictures(pictures()), loadSmallPictures(smallPictures)]);
    const [page] = await Promise.all([
      loadPart(() => loadPage(definition)),
      inTime(longestPictureWait, preloads),
    ]);
    loaded.set(name, page.default as PageComponent);
    return page;
  }) as PageComponent;
}

function UnknownRoute({ name }: { name: string }) {
  return <div className={styles.unknown}>No route defined for {name}</div>;
}

/** Loads a page in advance, so that it opens without a wait. */
export async function preloadPage(name: RouteName): Promise<void> {
  try {
    const definition = pages[name] as PageDefinition;
    const { pictures = () => [], smallPictures = [] } = definition;
    const [page] = await Promise.all([
      loadPage(definition),
      preloadInTurn(pictures(), { atATime: 3 }),
      loadSmallPictures(smallPictures),
    ]);
    loaded.set(name, page.default as PageComponent);
  } catch {
    // Loaded again when the page is opened.
  }
}
