import { createElement, Suspense } from 'react';
import { renderToString } from 'react-dom/server';
import { expect, test, vi } from 'vitest';
import { FeatureLoader } from '../registry/contracts/FeatureLoader';
import { openPlayerScope } from '../registry/services';
import { PageAttempt } from '../ui/navigation/pageHooks';
import { buildRoute, preloadPage } from './routeTable';

vi.mock('./pages', () => ({
  pages: { '/joinGroups': { feature: 'groups', load: async () => ({ default: () => 'Groups' }) } },
}));

test("a page that a former player has opened waits for the new player's services", async () => {
  const signIn = (isOpen: boolean) =>
    openPlayerScope().register(FeatureLoader, { open: async () => {}, isOpen: () => isOpen });
  const show = () => {
    const page = createElement(Suspense, { fallback: 'Loading' }, buildRoute('/joinGroups', []).content());
    return renderToString(createElement(PageAttempt, { value: {} }, page));
  };
  signIn(true);
  await preloadPage('/joinGroups');
  expect(show()).toContain('Groups');
  signIn(false);
  expect(show()).toContain('Loading');
});
