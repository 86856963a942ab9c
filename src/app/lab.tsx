import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { Backend } from '../registry/contracts/Backend';
import { appScope } from '../registry/services';
import { OverlayHost } from '../ui/overlays/OverlayHost';
import { connectBackend } from './connectBackend';
import { registerAppServices } from './registerAppServices';

/**
 * Pages for developers: each `lab/…Lab.tsx` under its lower-case name. They have the game's own services, and are never
 * part of the built game.
 */
const labs = import.meta.glob<{ default: ComponentType }>('../**/lab/*Lab.tsx');

export async function openLab({ pathname, search }: Location): Promise<void> {
  const wanted = pathname.replace('/lab/', '').toLowerCase();
  const found = Object.entries(labs).find(([path]) => path.toLowerCase().endsWith(`/${wanted}lab.tsx`));
  const root = createRoot(document.getElementById('app') as HTMLElement);
  document.getElementById('launch')?.remove();
  if (!found) {
    root.render(
      <ul style={{ color: '#fff' }}>
        {Object.keys(labs).map((path) => {
          const name = path.replace(/.*\/(\w+)Lab\.tsx$/, '$1').toLowerCase();
          return (
            <li key={path}>
              <a href={`/lab/${name}`}>{name}</a>
            </li>
          );
        })}
      </ul>,
    );
    return;
  }
  const backend = appScope.register(Backend, await connectBackend());
  await registerAppServices(backend);
  // The game takes links out of the address, but a lab page is there to be reloaded.
  history.replaceState(history.state, '', pathname + search);
  const { default: Lab } = await found[1]();
  root.render(
    <OverlayHost>
      <Lab />
    </OverlayHost>,
  );
}
