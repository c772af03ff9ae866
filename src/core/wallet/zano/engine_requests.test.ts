/*
 * Checks, without a running engine, how requests to it are shaped and how its answers are read.
 * Most tests call a plain function with a literal value and compare the outcome. The last one
 * passes the history fetcher a hand-made worker, which records each request and fails the first
 * kind, so that the order of requests can be compared.
 */
import { expect, test } from 'vitest';
import { EngineUnresponsiveException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { buildIonicSwapProposalParams, parseIonicSwapProposalResult } from './ionic_swap_request';
import { parseAddressValidation } from './parse_address_validation';
import { parseSeed, parseWalletHandle } from './wallet_replies';
import { zanoEngineNodeUrl } from './zano_engine_node_url';
import { ZanoRecentTxsFetcher } from './zano_recent_txs_fetcher';

test('in a swap proposal the initiator receives and the finalizer is given', () => {
  const terms = {
    destination: 'ZxServer',
    fee: 1n,
    giveAmount: 2n,
    giveAssetId: 'given',
    receiveAmount: 3n,
    receiveAssetId: 'received',
  };
  // The sides swap names here: the 3n to be received goes under `to_initiator`, the 2n to be given
  // under `to_finalizer`. Mixing them up would offer the reverse trade.
  expect(buildIonicSwapProposalParams(terms)).toEqual({
    proposal: {
      to_initiator: [{ asset_id: 'received', amount: 3n }],
      to_finalizer: [{ asset_id: 'given', amount: 2n }],
      mixins: 15,
      fee_paid_by_a: 1n,
      expiration_time: 0,
    },
    destination_address: 'ZxServer',
  });
});

test('the first member that is there counts, also when it is of the wrong kind', () => {
  // An empty text counts as absent here, so the nested member is read.
  expect(parseIonicSwapProposalResult({ hex_raw_proposal: '', proposal: { hex_raw_proposal: 'cd' } })).toBe(
    'cd',
  );
  expect(() => parseIonicSwapProposalResult({ proposal: 'cd' })).toThrow(TransactionException);
  // Null counts as absent and `is_valid` decides, whereas the text 'true' in the next case is
  // present but no boolean, which gives false.
  expect(parseAddressValidation({ valid: null, is_valid: true })).toBe(true);
  expect(parseAddressValidation({ valid: 'true', is_valid: true })).toBe(false);
});

test('a wallet handle may be a text, and a seed must not be blank', () => {
  // 0 is a valid handle, so a missing one can't be detected by truthiness.
  expect(parseWalletHandle('{"result":{"wallet_id":0}}', 'open')).toBe(0);
  expect(parseWalletHandle('{"wallet_id":"7"}', 'open')).toBe(7);
  // The message lists the keys alone; the seed's words stay out of it.
  expect(() => parseWalletHandle('{"wi":{},"seed":"abandon"}', 'restore')).toThrow(
    'Zano restore response did not contain a wallet handle (top-level keys: [wi, seed])',
  );
  expect(parseSeed('{"seed_phrase":" abandon "}')).toBe(' abandon ');
  // A blank `seed` still counts as present, so `seed_phrase` is not tried.
  expect(() => parseSeed('{"seed":" ","seed_phrase":"abandon"}')).toThrow('did not contain a seed');
});

// The https scheme is kept and http is dropped; the port stays in both.
test.each([
  [' HTTPS://node.test:443// ', 'https://node.test:443'],
  ['http://node.test:80/', 'node.test:80'],
  ['node.test:11211', 'node.test:11211'],
])('"%s" is told to the engine as "%s"', (url, told) => {
  expect(zanoEngineNodeUrl(url)).toBe(told);
});

test('an engine that does not know the newer request for the history gets the older one', async () => {
  const asked: [string, JsonObject?][] = [];
  const worker = {
    invokeRead: async (method: string, params?: JsonObject) => {
      asked.push([method, params]);
      if (method === 'get_recent_txs_and_info3') {
        // This type of error makes the fetcher turn to the older request, with the same params.
        throw new EngineUnresponsiveException('no answer');
      }
      return { transfers: [] };
    },
  };
  const page = { count: 10, offset: 20 };
  expect(await new ZanoRecentTxsFetcher().fetchPage(worker, page)).toEqual({ transfers: [] });
  const params = {
    ...page,
    update_provision_info: true,
    exclude_mining_txs: true,
    order: 'FROM_END_TO_BEGIN',
  };
  expect(asked).toEqual([
    ['get_recent_txs_and_info3', params],
    ['get_recent_txs_and_info', params],
  ]);
});
