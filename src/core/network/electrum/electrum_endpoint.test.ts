/*
 * Checks that a text is read as an endpoint only when it is one host, one colon and digits.
 */
import { expect, test } from 'vitest';
import { ElectrumEndpoint } from './electrum_endpoint';

test.each([
  ['host:50002', new ElectrumEndpoint({ host: 'host', port: 50002, tls: false })],
  ['host', null],
  ['host:1:2', null],
  [':50002', null],
  ['host:ssl', null],
  ['host:', null],
])('the address "%s"', (text, parsed) => {
  expect(ElectrumEndpoint.tryParse(text, false)).toEqual(parsed);
});
