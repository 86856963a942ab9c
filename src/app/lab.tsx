import type { ComponentType } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { OverlayHost } from '../ui/overlays/OverlayHost';

/** Pages for developers: each `lab/…Lab.tsx` under its lower-case name. They are never part of the built game. */
const labs = import.meta.glob<{ default: ComponentType }>('../**/lab/*Lab.tsx');

export async function openLab(pathname: string): Promise<void> {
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
  const { default: Lab } = await found[1]();
  root.render(
    <OverlayHost>
      <Lab />
    </OverlayHost>,
  );
}
