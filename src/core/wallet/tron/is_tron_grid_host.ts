import { tronGridDomain } from '#/config/deployment';

/** Whether an address belongs to TronGrid, the only service that its key is for. */
export function isTronGridHost(address: string): boolean {
  if (!URL.canParse(address)) {
    return false;
  }
  const { hostname } = new URL(address);
  return hostname === tronGridDomain || hostname.endsWith(`.${tronGridDomain}`);
}
