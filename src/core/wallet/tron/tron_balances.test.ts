/*
 * Tests that balances keep the answer to the latest request even when an earlier request is
 * answered last. The fake RPC leaves each request open, so the test decides the order of the
 * answers.
 */
import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { JsonObject } from '../../utils/json_object';
import { trx } from './stage_tron_transfer';
import { TronBalances } from './tron_balances';
import type { TronNode } from './tron_node';
import type { TronRpc } from './tron_rpc_client';

test.each([
  ['a pass', 0],
  ['a payment', 1],
])('what %s asked for first does not take the place of what was asked for later', async (_, first) => {
  const answers: ((answer: JsonObject) => void)[] = [];
  // Each post stores its resolver, so answers[0] belongs to the first request made and answers[1]
  // to the second.
  const rpc = { post: () => new Promise((resolve) => answers.push(resolve)) } as unknown as TronRpc;
  const node = { onMainnet: async () => rpc } as unknown as TronNode;
  const balances = new TronBalances({
    clock: new FakeClock(),
    tokenCatalog: () => [],
    isCurrent: () => true,
  });
  const asks = [() => balances.refresh(node, 'T'), () => balances.readAccount(rpc, 'T')];
  const reads: Promise<unknown>[] = [];
  // Both orders are run, so neither way of reading may win by its kind.
  for (const ask of first === 0 ? asks : asks.toReversed()) {
    reads.push(ask());
    // Waiting for the request to go out fixes the order. Otherwise both could start together and
    // the indexes would mean nothing.
    await expect.poll(() => answers.length).toBe(reads.length);
  }
  // The later request is answered first with 5, then the earlier one with 9, which must not
  // replace it.
  answers[1]?.({ address: 'T', balance: 5 });
  await reads[1];
  answers[0]?.({ address: 'T', balance: 9 });
  await reads[0];
  expect(balances.latest?.get(trx.id)?.total).toBe(5n);
});
