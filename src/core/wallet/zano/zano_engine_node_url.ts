import { engineNodeAddress } from '../../nodes/engine_node_address';

/** The address as the Zano engine takes it: it speaks plain HTTP unless told otherwise. */
export function zanoEngineNodeUrl(url: string): string {
  const scheme = /^\s*https:\/\//i.test(url) ? 'https://' : '';
  return scheme + engineNodeAddress(url);
}
