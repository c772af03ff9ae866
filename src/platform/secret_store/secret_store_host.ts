import type { SecretStore } from './secret_store';

export type SecretStoreHost = SecretStore;
