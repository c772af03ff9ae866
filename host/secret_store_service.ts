/*
 * Hands each page that connects a new empty object, typed as the secret store host.
 */
import type { SecretStoreHost } from '#/platform/secret_store/secret_store_host';
import type { HostEnvironment, HostService } from './host_service';

export function createSecretStoreService(_environment: HostEnvironment): HostService<SecretStoreHost> {
  return { connect: () => ({}) as SecretStoreHost };
}
