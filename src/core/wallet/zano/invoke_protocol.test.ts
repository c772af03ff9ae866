/*
 * Pins the JSON format spoken with the engine in both directions: the exact text of a request, the
 * values taken from good replies, and the error raised for each kind of bad one.
 */
import { expect, test } from 'vitest';
import { RpcException, WalletException } from '../../error/exceptions';
import { buildInvokePayload, decodeInvokeResponse } from './invoke_protocol';

test('a request keeps the order of its members and all digits', () => {
  // 2^63 - 1 is beyond what a plain number holds exactly, so this fails if the amount ever passes
  // through one.
  const payload = buildInvokePayload('transfer', { fee: 2n ** 63n - 1n, comment: 'é' });
  expect(payload).toBe('{"method":"transfer","params":{"fee":9223372036854775807,"comment":"é"}}');
});

test.each([
  ['{"id":0,"result":{"tx_hash":"ab"}}', { tx_hash: 'ab' }],
  ['{"result":null}', { result: null }],
  ['{"result":[1],"error":null}', { result: [1] }],
  ['{"wallet_id":0}', { wallet_id: 0 }],
  ['{"result":{"total":18446744073709551615}}', { total: 18446744073709551615n }],
])('%s', (reply, values) => {
  expect(decodeInvokeResponse(reply, 'store')).toEqual(values);
});

// The malformed reply holds the start of a seed, and the expected message doesn't quote it. In the
// last case the error wins although a result is there too.
test.each([
  ['', new WalletException('Zano invoke "store" returned an empty response (FFI failure)')],
  ['{"seed":"a', new WalletException('Zano invoke "store" returned malformed JSON: not JSON')],
  ['[{}]', new WalletException('Zano invoke "store" returned a non-object response')],
  ['{"error":{"code":-1,"message":"BUSY"}}', new RpcException('Zano invoke "store" failed: BUSY')],
  ['{"error":{"code":-1}}', new RpcException('Zano invoke "store" failed: {"code":-1}')],
  ['{"error":"x","result":{}}', new RpcException('Zano invoke "store" failed: x')],
])('%s is an error', (reply, error) => {
  expect(() => decodeInvokeResponse(reply, 'store')).toThrow(error);
});
