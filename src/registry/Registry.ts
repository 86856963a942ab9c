/** Identifies a service by its name, and carries its type. */
export interface ServiceKey<Service> {
  readonly name: string;
  readonly service?: Service;
}

export function serviceKey<Service>(name: string): ServiceKey<Service> {
  return { name };
}

interface Closable {
  close?(): void;
}

/**
 * Holds one instance of each service. A registry may have a parent, where it looks for other services: the player's
 * has the app's. Closing a registry closes its services, newest first. `get` still returns them, since pages that are
 * closing may render once more.
 */
export class Registry {
  private readonly services = new Map<string, unknown>();
  private isClosed = false;

  constructor(private readonly parent?: Registry) {}

  has(key: ServiceKey<unknown>): boolean {
    return (!this.isClosed && this.services.has(key.name)) || (this.parent?.has(key) ?? false);
  }

  register<Service>(key: ServiceKey<Service>, service: Service): Service {
    if (this.services.has(key.name)) throw new Error(`${key.name} is registered already`);
    this.services.set(key.name, service);
    return service;
  }

  get<Service>(key: ServiceKey<Service>): Service {
    if (this.services.has(key.name)) return this.services.get(key.name) as Service;
    if (this.parent) return this.parent.get(key);
    throw new Error(`${key.name} is not registered`);
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    for (const [name, service] of [...this.services].reverse()) {
      try {
        (service as Closable | undefined)?.close?.();
      } catch (error) {
        console.error(`${name} could not be closed`, error);
      }
    }
  }
}
