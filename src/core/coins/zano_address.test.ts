import { expect, test } from 'vitest';
import { classifyZanoAddress, isGatewayZanoAddress } from './zano_address';

test.each([
  ['Zx', 95, 'standard'],
  ['Zx', 87, 'unknown'],
  ['aZx', 95, 'auditable'],
  ['iZ', 106, 'integrated'],
  ['aiZX', 106, 'auditableIntegrated'],
  ['gwZ', 54, 'gateway'],
  ['gwZ', 55, 'unknown'],
  ['gwiZ', 64, 'integratedGateway'],
  ['gwiZ', 54, 'unknown'],
  ['ZX', 95, 'unknown'],
])('"%s" and %i more characters: %s', (prefix, length, kind) => {
  const address = ` ${prefix}${'7'.repeat(length)}\n`;
  expect(`${classifyZanoAddress(address)}`).toBe(`ZanoAddressKind.${kind}`);
  expect(isGatewayZanoAddress(address)).toBe(kind.toLowerCase().includes('gateway'));
});
