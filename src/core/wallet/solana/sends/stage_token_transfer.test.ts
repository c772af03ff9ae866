/*
 * Sends tokens through wallets on a simulated chain and checks two hard cases of staging. One is a
 * receiving token account that holds SOL before it is opened, which lowers the deposit that the
 * sender pays. The other is a balance scattered over more accounts than one transaction can name.
 * Payments are committed too, so that the quoted terms are held against the balances afterwards.
 */
import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { ScatteredTokensException } from '../../../error/scattered_tokens';
import { SolanaPaySendOptions } from '../../chain_send_options';
import { totalOf } from '../../testing/token_wallet_parts';
import { SolanaDerivedAddresses } from '../solana_derived_addresses';
import { tokenProgram } from '../solana_programs';
import { oneSol, startSolanaWorld, usdc } from '../testing/solana_world';
import { tokenAccountWith } from '../testing/token_account_with';

const patience = { timeout: 10_000, interval: 50 };
const mint = usdc.contract ?? '';

test.each([
  ['a little', 1_000_000n],
  ['more than it must hold', 5_000_000n],
])('a token account that was sent SOL before it was opened is opened (%s)', async (_case, gift) => {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 7_000_000n });
  const payee = await walletWith({}, '/support/wallet_2');
  const destination = await payee.getAddress();
  // The SOL goes to the address where the payee's token account will be, before there is a token
  // account.
  chain.pay(await new SolanaDerivedAddresses().associated(mint, destination, tokenProgram), gift);
  const payment = await wallet.buildRatePricedTransfer({ asset: usdc, amount: 5_000_000n, destination });
  // The gift counts towards the deposit. If it is larger, the difference is negative and no setup
  // is charged.
  const missing = chain.rentFor(165) - gift;
  expect(payment.sendTerms.accountSetup).toBe(missing > 0n ? missing : null);
  await payment.commit();
  // The payee's balance follows the commit with a delay, so it is asked for until it is right.
  await vi.waitFor(async () => expect(await totalOf(payee, usdc)).toBe(5_000_000n), patience);
  await wallet.syncNow();
  // The sender pays the fee and what was missing; the gift came from elsewhere and doesn't show
  // here.
  expect(await totalOf(wallet)).toBe(oneSol - payment.fee - (missing > 0n ? missing : 0n));
});

test('of tokens in many accounts one payment takes what fits, and says how much that is', async () => {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 1n });
  const owner = await wallet.getAddress();
  // Thirty accounts with 1 to 30 million units make 465 million, and the wallet's own single unit
  // brings the total to 465_000_001.
  for (let amount = 1n; amount <= 30n; amount += 1n) {
    chain.setAccount(tokenAccountWith({ mint, owner, amount: amount * 1_000_000n }));
  }
  await wallet.syncNow();
  const total = 465_000_001n;
  expect(await totalOf(wallet, usdc)).toBe(total);
  const order = { asset: usdc, destination: unusedSolanaAddress() };
  // Seventeen accounts fit: those with 30 down to 14 million hold 374 million together.
  const all = await wallet.buildRatePricedTransfer({ ...order, amount: total, sweep: true });
  // The fullest.
  expect(all.amount).toBe(374_000_000n);

  // A single unit more would need an eighteenth account.
  const tooMuch = wallet.buildRatePricedTransfer({ ...order, amount: all.amount + 1n });
  await expect(tooMuch).rejects.toThrow(ScatteredTokensException);
  await expect(tooMuch).rejects.toMatchObject({ most: all.amount });
  // A reference and a memo take up room in the same transaction, so the amount that just fitted no
  // longer does.
  const options = new SolanaPaySendOptions([unusedSolanaAddress()], 'Tea for two');
  const withMemo = wallet.buildRatePricedTransfer({ ...order, amount: all.amount, options });
  await expect(withMemo).rejects.toThrow(ScatteredTokensException);

  await all.commit();
  // The 14 accounts that remain fit into one payment. A sweep takes no notice of the amount given,
  // here 0.
  const rest = await wallet.buildRatePricedTransfer({ ...order, amount: 0n, sweep: true });
  expect(rest.amount).toBe(total - all.amount);
  await rest.commit();
  await wallet.syncNow();
  expect(await totalOf(wallet, usdc)).toBe(0n);
});
