/*
 * Hands each page that connects a new empty object, typed as the preferences host.
 */
import type { PreferencesHost } from '#/platform/preferences/preferences_host';
import type { HostEnvironment, HostService } from './host_service';

export function createPreferencesService(_environment: HostEnvironment): HostService<PreferencesHost> {
  return { connect: () => ({}) as PreferencesHost };
}
