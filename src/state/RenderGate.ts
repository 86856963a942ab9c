import { createContext } from 'react';

/** Postpones the renders of a page that another one covers until it is on top again. */
export class RenderGate {
  private shut = false;
  private readonly waiting = new Set<() => void>();

  pass(render: () => void): void {
    if (this.shut) this.waiting.add(render);
    else render();
  }

  forget(render: () => void): void {
    this.waiting.delete(render);
  }

  setShut(shut: boolean): void {
    this.shut = shut;
    if (shut) return;
    const waiting = [...this.waiting];
    this.waiting.clear();
    for (const render of waiting) render();
  }
}

export const CurrentRenderGate = createContext<RenderGate | undefined>(undefined);
