import { type ComponentType, createElement, lazy, type ReactNode } from 'react';
import type { PageDefinition, PageEntry, PageProps, RouteName, Routes } from '../ui/navigation/Navigator';
import { pages } from './pages';
import styles from './unknownRoute.module.css';

type PageComponent = ComponentType<PageProps<RouteName>>;

const components = new Map<string, PageComponent>();
/** Pages whose code is there. */
const fetched = new Map<string, PageComponent>();

/** Turns a route's name and arguments into its page. */
export function buildRoute(name: string, args: readonly unknown[]): Omit<PageEntry, 'key' | 'finish'> {
  const page = (pages as Partial<Record<string, PageDefinition>>)[name];
  const { transition = 'slide' as const, swipeBack } = page ?? {};
  const place = { name, opaque: true, transition, swipeBack };
  if (!page) return { ...place, content: () => <UnknownRoute name={name} /> };
  const typedArgs = args as Routes[RouteName];
  page.onOpen?.(typedArgs);
  return { ...place, content: (): ReactNode => <RoutePage name={name} page={page} args={typedArgs} /> };
}

interface RoutePageProps extends PageProps<RouteName> {
  readonly name: string;
  readonly page: PageDefinition;
}

/** Looks its component up at each render: after a failed fetch there is a fresh one to try. */
function RoutePage({ name, page, args }: RoutePageProps) {
  return createElement(componentOf(name, page), { args });
}

function componentOf(name: string, page: PageDefinition): PageComponent {
  const known = components.get(name);
  if (known) return known;
  // A lazy component shows an empty page first, even when its code has long been there.
  const component = fetched.get(name) ?? lazyComponent(name, page);
  components.set(name, component);
  return component;
}

function lazyComponent(name: string, page: PageDefinition): PageComponent {
  return lazy(() =>
    page.load().catch((error: unknown) => {
      // A component that could not be fetched stays broken. First the page says so, then it may be tried anew.
      setTimeout(() => components.delete(name), 500);
      throw error;
    }),
  ) as PageComponent;
}

function UnknownRoute({ name }: { name: string }) {
  return <div className={styles.unknown}>No route defined for {name}</div>;
}

/** Fetches the code of a page that will soon be opened, so that it opens without a wait. */
export async function preloadPage(name: RouteName): Promise<void> {
  try {
    const page = await pages[name].load();
    fetched.set(name, page.default as PageComponent);
  } catch {
    // It is fetched again when it is opened.
  }
}
