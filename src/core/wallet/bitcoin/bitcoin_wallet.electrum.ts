/*
 * Lets an Electrum wallet and this one pay each other on a test chain, once for each script type.
 * The stranger is funded first and pays twice; then our wallet sends a part back and at last all
 * the rest. Balances are compared to the satoshi, fees included.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ElectrumWallet } from '../../../../e2e/strangers/electrum_wallet';
import { balanceOf, buildPayment, startChainWorld } from '../utxo/testing/chain_world';

const seed = 'legal winner thank year wave sausage worth useful legal winner thank yellow';

test.each(['bip84', 'bip49', 'bip44'])(
  "%s: Electrum's wallet and ours pay each other",
  async (scriptType) => {
    const { chain, server, walletAt } = await startChainWorld('bitcoin', 0);
    chain.mine();
    const stranger = await ElectrumWallet.start(server);
    onTestFinished(() => stranger.stop());
    await stranger.create();
    chain.pay(await stranger.address(), 1_000_000n);
    chain.mine();
    await expect.poll(() => stranger.balance()).toBe(1_000_000n);

    const wallet = walletAt();
    const balance = async () => {
      await wallet.syncNow();
      return (await balanceOf(wallet))[0];
    };
    await wallet.restore({ seed, passphrase: '', derivation: { scriptType } });
    await wallet.startSync();
    // What the stranger should still have. It bears the fees of its own payments, so each takes
    // off the amount and the fee.
    let left = 1_000_000n;
    for (const [amount, received] of [
      [400_000n, 400_000n],
      [100_000n, 500_000n],
    ] as const) {
      left -= amount + chain.feeOf(await stranger.pay(await wallet.getAddress(), amount));
      // A payment counts in the balance while it is unconfirmed, and the block must not change the
      // figure.
      expect(await balance()).toBe(received);
      chain.mine();
      await expect.poll(() => stranger.balance()).toBe(left);
      expect(await balance()).toBe(received);
    }

    const part = await buildPayment(wallet, await stranger.address(), 450_000n);
    await part.commit();
    await expect.poll(() => stranger.balance()).toBe(left + 450_000n);
    // Of the 500,000 received, 450,000 went out, and our side paid the fee.
    expect(await balance()).toBe(50_000n - part.fee);
    chain.mine();

    const rest = await buildPayment(wallet, await stranger.address(), 'all');
    await rest.commit();
    chain.mine();
    // All 500,000 have gone back by now, less the fees of both payments. Sending everything leaves
    // no change behind, hence the zero below.
    await expect.poll(() => stranger.balance()).toBe(left + 500_000n - part.fee - rest.fee);
    expect(await balance()).toBe(0n);
  },
);
