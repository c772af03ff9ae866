import type { MoneroWalletFull } from 'monero-ts';
import { expect, test } from 'vitest';
import { buildPayment } from './build_payment';

const walletAtFee = (fee: bigint) =>
  ({
    createTxs: async () => [
      {
        getFee: () => fee,
        getOutgoingAmount: () => 5n,
        getHash: () => 'ab',
        getFullHex: () => 'cd',
        getMetadata: () => 'ef',
        getInputs: () => [],
      },
    ],
  }) as unknown as MoneroWalletFull;

test("a daemon can't make the wallet waste its money on the fee", async () => {
  expect(await buildPayment(walletAtFee(48_000_000_000n), 5n, '4…')).toMatchObject({ amount: 5n });
  await expect(buildPayment(walletAtFee(10n ** 12n), 5n, '4…')).rejects.toThrow('fee');
});
