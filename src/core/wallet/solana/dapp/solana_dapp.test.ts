import { ed25519 } from '@noble/curves/ed25519.js';
import { base58, base64 } from '@scure/base';
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  compressTransactionMessageUsingAddressLookupTables,
  createNoopSigner,
  createTransactionMessage,
  getTransactionEncoder,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { BroadcastUncertainException, RepeatedPaymentException } from '../../../error/transaction_errors';
import { orderOf } from '../../payments/payment_under_way';
import { activityOf, totalOf } from '../../testing/token_wallet_parts';
import { oneSol, sol, startSolanaWorld } from '../testing/solana_world';
import { parseSolanaWireTransaction } from '../wire/solana_wire_transaction';

const patience = { timeout: 10_000, interval: 50 };

/** A web page that wants a quarter of a SOL, and names its own address by way of a table. */
async function startPage() {
  const world = await startSolanaWorld();
  const { chain, walletWith } = world;
  const wallet = await walletWith({ lamports: oneSol });
  const payer = (await wallet.getAddress()) as Address;
  const [shop, table] = [unusedSolanaAddress() as Address, unusedSolanaAddress() as Address];
  chain.setLookupTable(table, [shop]);
  const buildWith = (blockhash: string) => {
    const transfer = getTransferSolInstruction({
      source: createNoopSigner(payer),
      destination: shop,
      amount: oneSol / 4n,
    });
    const message = appendTransactionMessageInstructions(
      [transfer],
      setTransactionMessageLifetimeUsingBlockhash(
        { blockhash: blockhash as Blockhash, lastValidBlockHeight: 0n },
        setTransactionMessageFeePayer(payer, createTransactionMessage({ version: 0 })),
      ),
    );
    const compressed = compressTransactionMessageUsingAddressLookupTables(message, { [table]: [shop] });
    return new Uint8Array(getTransactionEncoder().encode(compileTransaction(compressed)));
  };
  return { ...world, wallet, shop, table, buildWith, build: () => buildWith(chain.blockhashAt(chain.slot)) };
}

const review = { amount: oneSol / 4n, assetId: sol.id, fee: 5_000n, order: '', setup: 0n };

test('a page has its transaction tried out, signed and sent', async () => {
  const { build, chain, shop, table, wallet } = await startPage();
  const bytes = build();
  const { message } = parseSolanaWireTransaction(bytes);
  const tables = await wallet.readLookupTables(message.tables);
  expect(tables).toEqual(new Map([[table, [shop]]]));
  const keys = message.accountKeys(tables);
  const { blockhashValid, simulation } = await wallet.simulateDappTransaction(keys, bytes);
  const { accounts, err, fee, postBalances, preBalances } = simulation;
  expect([blockhashValid, err, fee, [...accounts.keys()]]).toEqual([true, null, 5_000n, [keys[0]]]);
  const place = keys.indexOf(shop);
  expect((postBalances[place] ?? 0n) - (preBalances[place] ?? 0n)).toBe(oneSol / 4n);

  const signed = await wallet.signDappTransaction(bytes);
  const signature = await wallet.sendDappTransaction(review, signed);
  expect(await totalOf(wallet)).toBeLessThan(oneSol);
  await vi.waitFor(() => expect(chain.landed(signature)?.error).toBeNull(), patience);
  await vi.waitFor(
    async () => expect(await activityOf(wallet)).toMatchObject([{ amount: -oneSol / 4n }, {}]),
    patience,
  );
});

test('a transaction that its page has sent already, or sends again, counts once', async () => {
  const { build, chain, node, wallet } = await startPage();
  const signed = await wallet.signDappTransaction(build());
  node.methods.sendTransaction?.([base64.encode(signed), { encoding: 'base64' }]);
  chain.mine();
  const signature = await wallet.sendDappTransaction(review, signed);
  expect(await wallet.sendDappTransaction(review, signed)).toBe(signature);
  expect(chain.landed(signature)?.error).toBeNull();
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneSol - oneSol / 4n - 5_000n);
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneSol / 4n }, {}]);
});

test('who was paid for a page right before the app ended is not paid again by hand unasked', async () => {
  const { build, killApp, shop, wallet, walletAt } = await startPage();
  const payment = { amount: oneSol / 4n, asset: sol, destination: shop };
  const signed = await wallet.signDappTransaction(build());
  await wallet.sendDappTransaction({ ...review, order: orderOf(payment) }, signed);
  await killApp();
  void wallet.close();
  const again = walletAt();
  await again.open();
  await expect(again.buildRatePricedTransfer(payment)).rejects.toThrow(RepeatedPaymentException);
});

test('whoever pays a page soon hears that the node has stopped answering', async () => {
  const { build, node, wallet } = await startPage();
  const signed = await wallet.signDappTransaction(build());
  node.faults = { sendTransaction: { losesAnswer: true } };
  node.methods.sendTransaction = () => {
    node.isSilent = true;
  };
  await expect(wallet.sendDappTransaction(review, signed)).rejects.toThrow(BroadcastUncertainException);
});

test('a transaction that was told as sent and never arrives shows as failed', async () => {
  const { build, chain, clock, node, wallet } = await startPage();
  node.dropsTransactions = true;
  await wallet.sendDappTransaction(review, await wallet.signDappTransaction(build()));
  chain.mine(200);
  clock.advance(60_000);
  await wallet.syncNow();
  expect(await totalOf(wallet)).toBe(oneSol);
  expect(await activityOf(wallet)).toMatchObject([{ purpose: 'failed' }, {}]);
});

test('what can not be signed or sent is refused in words that the page is told', async () => {
  const { build, buildWith, chain, node, wallet, walletWith } = await startPage();
  const bytes = build();
  const stranger = await walletWith({}, '/support/wallet_2');
  await expect(stranger.signDappTransaction(bytes)).rejects.toThrow('does not ask this wallet to sign');
  await expect(wallet.signDappTransaction(Uint8Array.of(1))).rejects.toThrow(
    'Not a Solana transaction: the bytes end early',
  );
  await expect(wallet.sendDappTransaction(review, bytes)).rejects.toThrow('is missing a signature');
  await expect(wallet.readLookupTables([unusedSolanaAddress()])).rejects.toThrow('does not exist');
  const old = chain.blockhashAt(chain.slot);
  chain.mine(151);
  expect(await wallet.isBlockhashValid(old)).toBe(false);
  const late = await wallet.signDappTransaction(buildWith(old));
  await expect(wallet.sendDappTransaction(review, late)).rejects.toThrow('expired before it went out');
  node.isOnWrongChain = true;
  await expect(wallet.sendDappTransaction(review, late)).rejects.toThrow('did not go out');
  expect(await totalOf(wallet)).toBe(oneSol);
});

test('a message is signed with the key of the address', async () => {
  const { wallet } = await startPage();
  const message = new TextEncoder().encode('Sign in');
  const signature = await wallet.signBytes(message);
  expect(ed25519.verify(signature, message, base58.decode(await wallet.getAddress()))).toBe(true);
});
