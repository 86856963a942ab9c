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
  const Page = componentOf(name, page);
  return { ...place, content: (): ReactNode => createElement(Page, { args: typedArgs }) };
}

function componentOf(name: string, page: PageDefinition): ComponentType<PageProps<RouteName>> {
  const known = components.get(name);
  if (known) return known;
  const component = lazy(page.load) as ComponentType<PageProps<RouteName>>;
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
