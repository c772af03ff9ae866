import { onTestFinished } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { OtherWallet } from '../../host/engines/monero/testing/other_wallet';
import { PrivateMonerod } from '../../host/engines/monero/testing/private_monerod';
import { coinChain } from './coin_chain';
import type { WalletChain } from './wallet_chain';

interface Transfer {
  readonly amount: number;
  readonly fee: number;
}

/** New coins are locked for 60 blocks, and a payment hides each coin among 15 others. */
const firstBlocks = 90;
const unlockBlocks = 10;

/** Needs `monerod` and `monero-wallet-rpc`. Both end with the test. */
export async function startMoneroChain(): Promise<{ daemon: PrivateMonerod; monero: WalletChain }> {
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const others = await OtherWallet.start(daemon);
  onTestFinished(() => others.stop());
  const [stranger, payee] = [await others.address(0), await others.address(1)];
  await daemon.mine(firstBlocks, stranger);

  const monero = coinChain({
    coin: CoinType.monero,
    payee,
    looksForLost: true,
    async fund(address, amount) {
      // In parts, because the change of a payment is locked for a while.
      await others.pay(Array(3).fill({ address, amount: amount / 3n }));
      await daemon.mine(unlockBlocks, stranger);
    },
    mine: () => daemon.mine(unlockBlocks, stranger),
    async payments() {
      await others.refresh();
      const asked = { in: true, pool: true, account_index: 1 };
      const { in: mined = [], pool = [] } = await others.call<{ in?: Transfer[]; pool?: Transfer[] }>(
        'get_transfers',
        asked,
      );
      return [...mined, ...pool].map(({ amount, fee }) => ({ amount: BigInt(amount), fee: BigInt(fee) }));
    },
    loseAnswers: () => daemon.keepSendersWaiting(),
    findAnswers: () => daemon.faults.clear(),
  });
  return { daemon, monero };
}
