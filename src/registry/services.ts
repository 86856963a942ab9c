import { Registry, type ServiceKey } from './Registry';

/** The app's services live as long as the app runs, the player's as long as the player is signed in. */
export const appScope = new Registry();
let playerScope: Registry | undefined;

export function openPlayerScope(): Registry {
  playerScope?.close();
  playerScope = new Registry(appScope);
  return playerScope;
}

export function closePlayerScope(): void {
  playerScope?.close();
}

/** Returns a service. Call it where the service is used, not while a module loads, when it isn't registered yet. */
export function service<Service>(key: ServiceKey<Service>): Service {
  return (playerScope ?? appScope).get(key);
}

export function hasService(key: ServiceKey<unknown>): boolean {
  return (playerScope ?? appScope).has(key);
}
