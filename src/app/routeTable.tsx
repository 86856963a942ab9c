import { type ComponentType, createElement, lazy, type ReactNode } from 'react';
import type {
  PageDefinition,
  PageEntry,
  PageProps,
  RouteName,
  Routes,
  RouteTable,
} from '../ui/navigation/Navigator';
import { pages } from './pages';
import styles from './unknownRoute.module.css';

const components = new Map<string, ComponentType<PageProps<RouteName>>>();

/** Turns a route's name and arguments into its page. */
export function buildRoute(name: string, args: readonly unknown[]): Omit<PageEntry, 'key' | 'finish'> {
  const page = (pages as Partial<Record<string, PageDefinition>>)[name];
  const place = { name, opaque: true, transition: page?.transition ?? ('slide' as const) };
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

function componentOf(name: string, page: PageDefinition): ComponentType<PageProps<RouteName>> {
  const known = components.get(name);
  if (known) return known;
  const component = lazy(() =>
    page.load().catch((error: unknown) => {
      // A component that could not be fetched stays broken. First the page says so, then it may be tried anew.
      setTimeout(() => components.delete(name), 500);
      throw error;
    }),
  ) as ComponentType<PageProps<RouteName>>;
  components.set(name, component);
  return component;
}

function UnknownRoute({ name }: { name: string }) {
  return <div className={styles.unknown}>No route defined for {name}</div>;
}

/** Fetches the code of pages that will soon be opened, so that they open without a wait. */
export function preloadPages(names: readonly RouteName[]): void {
  for (const name of names) void (pages as RouteTable)[name]?.load().catch(() => {});
}
