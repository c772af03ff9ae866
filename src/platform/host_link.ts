import type { Cancel } from '#/toolkit/cancel';
import type { HostEvents, HostServices } from './host_services';

/**
 * The road from the app to the device's own services. In a page it is a WebSocket to the host process;
 * tests that run in Node call the host's services directly through the same interface.
 */
export interface HostLink {
  /** Every method answers a promise and rejects with the class and fields of the host's own error. */
  readonly services: HostServices;
  on<E extends keyof HostEvents>(event: E, listener: (...values: HostEvents[E]) => void): Cancel;
}
