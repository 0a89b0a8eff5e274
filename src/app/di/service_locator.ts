/** A class stands for the service that it describes. */
export type ServiceType<T> = abstract new (...args: never[]) => T;

interface Registration<T> {
  /** Absent for a value that was registered itself. */
  create?: () => T;
  /** The value of `create` is kept. */
  lasts: boolean;
  held?: { value: T };
}

/** The registry of the client's services, each under its class. */
export class ServiceLocator {
  static readonly instance = new ServiceLocator();
  private readonly registrations = new Map<ServiceType<unknown>, Registration<unknown>>();

  /** Makes a new one each time; without `override`, an earlier registration stays. */
  registerFactory<T>(type: ServiceType<T>, create: () => T, override = false): void {
    this.register(type, { create, lasts: false }, override);
  }

  /** Made when it is first asked for, and kept. */
  registerLazySingleton<T>(type: ServiceType<T>, create: () => T, override = false): void {
    this.register(type, { create, lasts: true }, override);
  }

  /** Takes the place of whatever was there. */
  registerInstance<T>(type: ServiceType<T>, value: T): void {
    this.register(type, { lasts: true, held: { value } }, true);
  }

  resolve<T>(type: ServiceType<T>): T {
    const registration = this.registrations.get(type) as Registration<T> | undefined;
    if (!registration) throw new Error(`Service ${type.name} is not registered.`);
    if (registration.held) return registration.held.value;
    const value = registration.create!();
    if (registration.lasts) registration.held = { value };
    return value;
  }

  private register<T>(type: ServiceType<T>, registration: Registration<T>, override: boolean): void {
    if (override || !this.registrations.has(type)) this.registrations.set(type, registration);
  }
}
