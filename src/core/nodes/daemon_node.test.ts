/*
 * Pins down which typed texts `DaemonNode.custom` accepts, how it fills in what was left out, and
 * which port counts as blocked.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { DaemonNode } from './daemon_node';

test.each([
  ['node.test:443', 'https://node.test:443'],
  [' 192.0.2.1:11211 ', 'http://192.0.2.1:11211'],
  ['HTTPS://node.test:8545', 'https://node.test:8545'],
  ['tcp://node.test:65535', 'tcp://node.test:65535'],
])('%j is a node at %s', (text, url) => {
  const node = DaemonNode.custom(CoinType.bitcoin, text);
  // Without a label the address serves as one. The rows also show that spaces are trimmed, the
  // scheme is lowercased, and a missing scheme depends on the port.
  expect(node).toMatchObject({ url, label: node?.address, countryCode: null, region: null });
});

// Ports 0 and 65536 lie just outside the accepted range, whose upper end 65535 passes above.
test.each([
  'node.test',
  'node.test:0',
  'node.test:65536',
  'node.test:80/path',
  'a:b:80',
  'my_node.test:80',
  '-node.test:80',
  'node..test:80',
  '[::1]:80',
  '://node.test:80',
  '1http://node.test:80',
  'https://user@node.test:80',
  '',
])('%j is no address', (text) => {
  expect(DaemonNode.custom(CoinType.ethereum, text)).toBeNull();
});

test('only port 11211 may be blocked by carriers', () => {
  const ports = ['11211', '1211', '443'].map(
    (port) => DaemonNode.custom(CoinType.zano, `node.test:${port}`)?.carrierBlockedPort,
  );
  expect(ports).toEqual([true, false, false]);
});
