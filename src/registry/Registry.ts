/** Names one kind of service; the type travels with the name. */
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
 * One instance per service. A scope may stand on another one: the player's scope on the app's.
 * Closing a scope closes its services, newest first. They can still be got: pages that are leaving may be drawn
 * once more.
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
