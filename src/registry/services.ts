import { Registry, type ServiceKey } from './Registry';

/** The two scopes: the app's lives as long as the process, the player's as long as the sign-in. */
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

/** Looks a service up, late: call it where the service is used, not when a module loads. */
export function service<Service>(key: ServiceKey<Service>): Service {
  return (playerScope ?? appScope).get(key);
}

export function hasService(key: ServiceKey<unknown>): boolean {
  return (playerScope ?? appScope).has(key);
}
