export const zanoAddressPattern =
  /^(?:(?:Zx|aZ|iZ|aiZ)[1-9A-HJ-NP-Za-km-z]{88,}|gwZ[1-9A-HJ-NP-Za-km-z]{54}|gwiZ[1-9A-HJ-NP-Za-km-z]{64})$/;

export enum ZanoAddressKind {
  standard = 'ZanoAddressKind.standard',
  integrated = 'ZanoAddressKind.integrated',
  auditable = 'ZanoAddressKind.auditable',
  auditableIntegrated = 'ZanoAddressKind.auditableIntegrated',
  gateway = 'ZanoAddressKind.gateway',
  integratedGateway = 'ZanoAddressKind.integratedGateway',
  unknown = 'ZanoAddressKind.unknown',
}

const kindsByPrefix = [
  ['gwiZ', ZanoAddressKind.integratedGateway],
  ['gwZ', ZanoAddressKind.gateway],
  ['aiZ', ZanoAddressKind.auditableIntegrated],
  ['iZ', ZanoAddressKind.integrated],
  ['aZ', ZanoAddressKind.auditable],
  ['Zx', ZanoAddressKind.standard],
] as const;

export function classifyZanoAddress(text: string): ZanoAddressKind {
  const address = text.trim();
  const known = zanoAddressPattern.test(address)
    ? kindsByPrefix.find(([prefix]) => address.startsWith(prefix))
    : null;
  return known?.[1] ?? ZanoAddressKind.unknown;
}

/** Gateways belong to services: where a wallet's address is asked for they are refused. */
export function isGatewayZanoAddress(text: string): boolean {
  const kind = classifyZanoAddress(text);
  return kind === ZanoAddressKind.gateway || kind === ZanoAddressKind.integratedGateway;
}
