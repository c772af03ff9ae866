/*
 * Sends a page's Solana requests through the bridge to a test chain and its node, and checks three
 * sides: what the page gets back, what the person is asked, and what lands. `startShop` sets up a
 * funded wallet, a permitted page and a payee; `build` makes the transaction and `pay` requests
 * it. Questions gather in `world.asked` in their order, so one check at the end can cover a whole
 * series. Tests mine blocks to let payments land or blockhashes run out, and set `node.faults` to
 * make the node fail.
 */
import { base64 } from '@scure/base';
import { AccountRole, type Address, createNoopSigner, type Instruction } from '@solana/kit';
import { getCreateAccountInstruction, getTransferSolInstruction } from '@solana-program/system';
import {
  findAssociatedTokenPda,
  getCreateAssociatedTokenIdempotentInstruction,
  getInitializeAccount3Instruction,
  getTransferInstruction,
} from '@solana-program/token-2022';
import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { RepeatedPaymentException } from '#/core/error/transaction_errors';
import {
  lookupTableProgram,
  memoProgram,
  stakeProgram,
  tokenProgram,
} from '#/core/wallet/solana/solana_programs';
import { oneSol, sol, startSolanaWorld, usdc } from '#/core/wallet/solana/testing/solana_world';
import { activityOf } from '#/core/wallet/testing/token_wallet_parts';
import { newStopwatch } from '../testing/new_stopwatch';
import { newSolanaBridge } from '../testing/solana_bridge';
import { solanaPageTransaction } from '../testing/solana_page_transaction';

const shop = 'https://shop.example';
/**
 * A signature can be back before its payment has landed, so the tests look every 50 ms for up to
 * ten seconds.
 */
const patience = { timeout: 10_000, interval: 50 };

/** Pages find a payment again by an account that only this one names. */
function withReference(transfer: Instruction): Instruction {
  // A new address at each call, so two payments of the same amount to the same payee still differ
  // in their bytes and signatures. Read-only, since it only marks the transaction.
  const reference = { address: unusedSolanaAddress() as Address, role: AccountRole.READONLY };
  return { ...transfer, accounts: [...(transfer.accounts ?? []), reference] };
}

/** A page that knows a wallet with one SOL, at a real node, and wants a quarter of it. */
async function startShop({ dollars = 0n } = {}) {
  const started = await startSolanaWorld();
  const { chain, walletWith } = started;
  const wallet = await walletWith({ lamports: oneSol, dollars });
  const address = (await wallet.getAddress()) as Address;
  const payee = unusedSolanaAddress() as Address;
  const world = newSolanaBridge(wallet);
  // Stored before the page opens, so the tests can ask for signatures without connecting first.
  await world.permissions.grant(shop, address, ['solana_accounts']);
  const page = await world.pages.open(shop);
  /** With what else the page writes to it. */
  const build = (amount = oneSol / 4n, ...notes: readonly Instruction[]) => {
    // The no-op signer fills in the wallet's address but signs nothing: the signature is left to
    // the wallet under test.
    const transfer = getTransferSolInstruction({
      source: createNoopSigner(address),
      destination: payee,
      amount,
    });
    const steps = [withReference(transfer), ...notes];
    // Taken from the present slot at each build, so a transaction built after more blocks were
    // mined is fresh again.
    const blockhash = chain.blockhashAt(chain.slot);
    return base64.encode(solanaPageTransaction({ steps, feePayer: address, blockhash }));
  };
  // The default is evaluated at each call: `pay()` twice makes two different payments, while
  // passing one transaction twice sends the same bytes again.
  const pay = (transaction = build()) =>
    page.request('solana_signAndSendTransaction', { address, chain: 'solana:mainnet', transaction });
  return { ...started, wallet, address, page, build, pay, payee, world };
}

test('a page is paid what the person has seen, and the activity has it', async () => {
  const { chain, pay, payee, wallet, world } = await startShop();
  const { result } = await pay();
  // The question shows 250,000,000 lamports, a quarter of a SOL, and the 5,000 lamports that the
  // network takes for one signature.
  expect(world.asked).toMatchObject([{ reviews: [{ sends: [{ amount: oneSol / 4n }], fee: 5_000n }] }]);
  await vi.waitFor(() => expect(chain.landed(result.signature)?.error).toBeNull(), patience);
  expect(chain.balanceOf(payee)).toBe(oneSol / 4n);
  // One sound for the payment, and no notice.
  expect([world.sounds, world.told]).toEqual([1, []]);
  // Lists must match in length, so there are exactly two entries; the empty object leaves the
  // second one open.
  await vi.waitFor(
    async () => expect(await activityOf(wallet)).toMatchObject([{ amount: -oneSol / 4n }, {}]),
    patience,
  );
});

test('a payment whose answer is lost gives its signature; the page that sends it again pays once', async () => {
  const { build, chain, node, pay, payee, world } = await startShop();
  const transaction = build();
  // The node takes the payment but its reply is lost, so the wallet has to answer with the
  // signature that it knows itself.
  node.faults = { sendTransaction: { losesAnswer: true } };
  const { result } = await pay(transaction);
  expect([world.sounds, world.told]).toEqual([1, []]);
  node.faults = {};
  // Equal bytes have an equal signature, so the page gets the very same result and cannot take it
  // for a second payment.
  expect(await pay(transaction)).toEqual({ result });
  await vi.waitFor(() => expect(chain.landed(result.signature)?.error).toBeNull(), patience);
  // More blocks give a second payment time to land. If there were one, the payee would have half a
  // SOL.
  chain.mine(3);
  expect(chain.balanceOf(payee)).toBe(oneSol / 4n);
});

test('a payment that no node takes is not told as sent, and who then pays by hand is stopped', async () => {
  const { build, node, pay, payee, wallet, world } = await startShop();
  // A 503 tells nothing about whether the payment went out, so it must be neither confirmed nor
  // called failed.
  node.faults = { sendTransaction: { status: 503 } };
  const transaction = build();
  const notice = ['No clear answer yet', expect.any(String)];
  // `told` keeps growing: a title and a text after the first try, and four strings after the
  // second with the same transaction.
  for (const told of [notice, [...notice, ...notice]]) {
    expect(await pay(transaction)).toMatchObject({ result: { signature: expect.any(String) } });
    expect(world).toMatchObject({ sounds: 0, told });
  }
  // Kept with zero confirmations although no node took it, and listed once for both tries.
  expect(await activityOf(wallet)).toMatchObject([{ amount: -oneSol / 4n, confirmations: 0 }, {}]);
  // The same amount, asset and payee as the page's payment, which may still arrive, so building it
  // must throw.
  const byHand = { amount: oneSol / 4n, asset: sol, destination: payee };
  await expect(wallet.buildRatePricedTransfer(byHand)).rejects.toThrow(RepeatedPaymentException);
});

test('who signs the same again for a page reads it, also after a restart, and when the earlier one is old', async () => {
  const { address, build, chain, page: firstPage, wallet, world } = await startShop();
  // Signs without sending and gives the transaction back, so that a call can be nested in another
  // to sign the same bytes twice.
  const sign = async (transaction = build(), page = firstPage) => {
    const order = { address, chain: 'solana:mainnet', transaction };
    expect(await page.request('solana_signTransaction', order)).toHaveProperty('result');
    return transaction;
  };
  await sign(await sign()); // The same bytes arrive once.
  chain.mine(1);
  // One lamport more and a memo make other bytes and another amount, yet this still counts as the
  // same payment: `open`, since the earlier one can still land.
  await sign(
    build(oneSol / 4n + 1n, {
      programAddress: memoProgram as Address,
      data: new TextEncoder().encode('Try again'),
    }),
  );
  chain.mine(1);
  // A new bridge that shares only the preferences with the first, so whatever it knows of earlier
  // payments was stored there.
  const restarted = newSolanaBridge(wallet, world.preferences);
  await sign(build(), await restarted.pages.open(shop));
  expect(restarted.asked).toMatchObject([{ earlier: 'open' }]);
  // A blockhash is good for about 150 blocks, so after 200 the earlier transactions can no longer
  // land, and the next question says `paid` in place of `open`.
  chain.mine(200);
  await sign();
  const [source, destination] = [createNoopSigner(address), unusedSolanaAddress() as Address];
  // A further 900,000 lamports to somebody else do not hide the repeated quarter. No block was
  // mined since the last signature, so this one is `open` again.
  await sign(build(oneSol / 4n, getTransferSolInstruction({ source, destination, amount: 900_000n })));
  // Five questions, in order: the first payment, its same bytes, the one with a memo, the one
  // after 200 blocks and the one with a second transfer. The restarted bridge keeps its question
  // in its own list.
  expect(world.asked).toMatchObject([null, null, 'open', 'paid', 'open'].map((earlier) => ({ earlier })));
});

test('so does who pays as much to another payee, or with a step that does nothing', async () => {
  const { address, chain, page, world } = await startShop();
  const [source, payee] = [createNoopSigner(address), unusedSolanaAddress() as Address];
  const pay = (destination: Address, amount = oneSol / 4n) =>
    getTransferSolInstruction({ source, destination, amount });
  // It names no accounts, so it cannot change any, and serves only to make the transaction look
  // different.
  const idle = { programAddress: stakeProgram as Address, data: Uint8Array.of(13, 0, 0, 0) };
  const [another, third] = [unusedSolanaAddress(), unusedSolanaAddress()] as [Address, Address];
  const passTime = newStopwatch();
  // The second has another payee and the third an idle step, but both move a quarter of a SOL like
  // the first and read `paid`. The fourth moves an eighth to a new payee and reads nothing.
  for (const steps of [[pay(payee)], [pay(another)], [pay(payee), idle], [pay(third, oneSol / 8n)]]) {
    const blockhash = chain.blockhashAt(chain.slot);
    const transaction = base64.encode(solanaPageTransaction({ steps, feePayer: address, blockhash }));
    await page.request('solana_signTransaction', { address, transaction });
    // Lets the blockhash of this round run out before the next one, so a match is `paid` and not
    // `open`.
    chain.mine(200);
    passTime();
  }
  expect(world.asked).toMatchObject([null, 'paid', 'paid', null].map((earlier) => ({ earlier })));
});

test('who pays again after a payment that the network has refused reads nothing', async () => {
  const { chain, node, pay, world } = await startShop();
  const error = { code: -32602, message: 'invalid transaction' };
  // The node answers properly, with an error in the body. That is a clear no, unlike the 503
  // above, which leaves the outcome open.
  node.faults = { sendTransaction: { status: 200, body: JSON.stringify({ error }) } };
  expect(await pay()).toHaveProperty('error');
  node.faults = {};
  chain.mine(200);
  expect(await pay()).toHaveProperty('result');
  chain.mine(200);
  await pay();
  // The second question ignores the refused payment. The third one reads `paid` because of the
  // second, which shows that the memory works and only the refusal was left out.
  expect(world.asked).toMatchObject([null, null, 'paid'].map((earlier) => ({ earlier })));
});

test('who signs in twice by a memo reads nothing of it', async () => {
  const { address, chain, page, world } = await startShop();
  for (const nonce of ['1', '2']) {
    const data = new TextEncoder().encode(`Sign in: ${nonce}`);
    // The memo needs the wallet's signature but cannot write to its account, so nothing is paid
    // that could be repeated.
    const accounts = [{ address, role: AccountRole.READONLY_SIGNER }];
    const steps = [{ programAddress: memoProgram as Address, accounts, data }];
    const blockhash = chain.blockhashAt(chain.slot);
    const transaction = base64.encode(solanaPageTransaction({ steps, feePayer: address, blockhash }));
    expect(await page.request('solana_signTransaction', { address, transaction })).toHaveProperty('result');
  }
  // The two differ only in their nonce, and still neither is told as a repetition of the other.
  expect(world.asked).toMatchObject([{ earlier: null }, { earlier: null }]);
});

test('of two that belong together the second is read, though nobody can try it before the first has arrived', async () => {
  // Five USDC, which has six decimals; the payment below takes two of them.
  const { address, chain, page, payee, world } = await startShop({ dollars: 5_000_000n });
  const owner = createNoopSigner(address);
  const token = { mint: usdc.contract as Address, tokenProgram: tokenProgram as Address };
  // The wallet's own token account, which pays; the next line finds the payee's, which does not
  // exist yet.
  const [source] = await findAssociatedTokenPda({ ...token, owner: address });
  const [ata] = await findAssociatedTokenPda({ ...token, owner: payee });
  const open = getCreateAssociatedTokenIdempotentInstruction({ ...token, payer: owner, ata, owner: payee });
  const pay = getTransferInstruction(
    { source, destination: ata, authority: owner, amount: 2_000_000n },
    { programAddress: token.tokenProgram },
  );
  // The SOL goes to the wallet's own token account. The review below counts it as sent but names
  // no payee.
  const wrap = getTransferSolInstruction({ source: owner, destination: source, amount: oneSol / 4n });
  // A program at a new address that nobody knows. It gets the payee's token account, which ties
  // this transaction to the first one.
  const trade = {
    programAddress: unusedSolanaAddress() as Address,
    accounts: [address, ata].map((account) => ({ address: account, role: AccountRole.WRITABLE })),
  };
  const sign = (...transactions: readonly (readonly Instruction[])[]) => {
    const blockhash = chain.blockhashAt(chain.slot);
    return page.request('solana_signAllTransactions', {
      address,
      transactions: transactions.map((steps) =>
        base64.encode(solanaPageTransaction({ steps, feePayer: address, blockhash })),
      ),
    });
  };
  // In this order the payment comes before the account that it pays into, so it is refused.
  expect(await sign([pay], [open])).toHaveProperty('error.code', -32_000);
  // Now the opening comes first. The two after it cannot be tried on the chain as it stands, but
  // can be read.
  const { result } = await sign([open], [pay], [wrap, trade]);
  expect(result.transactions).toHaveLength(3);
  const paid = { amount: 2_000_000n, mint: token.mint };
  const sol = { amount: oneSol / 4n, mint: null };
  // Only the opening could be tried. The payment is read from its own instructions, with its payee
  // as the wallet address and not the token account. The third one is marked for its unknown
  // program.
  expect(world.asked[1]).toMatchObject({
    reviews: [
      { isUntried: false },
      { isUntried: true, sends: [paid], payees: [{ ...paid, address: payee }], usesUnknownProgram: false },
      { isUntried: true, sends: [sol], payees: [], usesUnknownProgram: true },
    ],
  });
  // Some pages ask for one after the other, and send them at the end.
  expect(await sign([pay])).toHaveProperty('result');
  // By now the signed opening can no longer land, so the payment has nothing to wait for and is
  // refused again.
  chain.mine(200);
  expect(await sign([pay])).toHaveProperty('error.code', -32_000);
});

test('an account that an earlier transaction would open for the wallet is not its own when the next one opens it for a thief', async () => {
  const { address, chain, page, payee: thief, world } = await startShop();
  const owner = createNoopSigner(address);
  const newSigner = () => createNoopSigner(unusedSolanaAddress() as Address);
  const [newAccount, empty] = [newSigner(), newSigner()];
  const programAddress = tokenProgram as Address;
  const mint = usdc.contract as Address;
  // Creates a token account of 165 bytes with `amount` lamports in it, then names its holder. Both
  // lists below use the same new account, and only the holder and the amount differ.
  const open = (amount: bigint, holder: Address) => [
    getCreateAccountInstruction({ payer: owner, newAccount, lamports: amount, space: 165n, programAddress }),
    getInitializeAccount3Instruction(
      { account: newAccount.address, mint, owner: holder },
      { programAddress },
    ),
  ];
  // The thief fills it once all are signed, and never sends the first one.
  const failing = getTransferSolInstruction({ source: empty, destination: thief, amount: oneSol });
  const blockhash = chain.blockhashAt(chain.slot);
  // The first list would open the account for the wallet with 2,100,000 lamports, the second for
  // the thief with half a SOL. The leading transfer comes from an empty account, so the second
  // fails when tried.
  const lists = [open(2_100_000n, address), [failing, ...open(oneSol / 2n, thief)]];
  const transactions = lists.map((steps) =>
    base64.encode(solanaPageTransaction({ steps, feePayer: address, blockhash })),
  );
  await page.request('solana_signAllTransactions', { address, transactions });
  const sol = { amount: oneSol / 2n, mint: null };
  // The half SOL must count as sent to the new account. Taking that account for the wallet's own,
  // on the word of the first transaction, would hide the loss.
  expect(world.asked).toMatchObject([
    { reviews: [{}, { sends: [sol], payees: [{ ...sol, address: newAccount.address }] }] },
  ]);
});

test("what the wallet puts into a thief's lookup table is sent, though nobody could try it", async () => {
  const { address, build, chain, page, payee: thief, world } = await startShop();
  // Adds 20 addresses of 32 bytes to a table that does not exist on the chain, with the thief as
  // its authority and the wallet as payer.
  const extend = {
    programAddress: lookupTableProgram as Address,
    accounts: [
      { address: unusedSolanaAddress() as Address, role: AccountRole.WRITABLE },
      { address: thief, role: AccountRole.READONLY_SIGNER },
      { address, role: AccountRole.WRITABLE_SIGNER },
    ],
    data: Uint8Array.from([2, 0, 0, 0, 20, 0, 0, 0, 0, 0, 0, 0, ...new Uint8Array(20 * 32)]),
  };
  const blockhash = chain.blockhashAt(chain.slot);
  const extending = solanaPageTransaction({ steps: [extend], feePayer: address, blockhash });
  await page.request('solana_signAllTransactions', {
    address,
    transactions: [build(), base64.encode(extending)],
  });
  // The amount is reckoned from the data, as no trial can show it: 20 × 32 = 640 bytes, at 6,960
  // lamports each, make 4,454,400.
  expect(world.asked).toMatchObject([
    { reviews: [{}, { isUntried: true, sends: [{ amount: 4_454_400n, mint: null }] }] },
  ]);
});

type Shop = Awaited<ReturnType<typeof startShop>>;

// Each row has a name, a change made while the question is still open, and the code and message
// that the page must get.
test.each<readonly [string, (shop: Shop) => unknown, unknown]>([
  ['after a no', () => {}, [4001, 'User rejected the request.']],
  ['in a locked app', ({ world }) => world.session.lock(), [4900, 'Active wallet changed.']],
  ['on a page that has gone', ({ page }) => page.leave(), [4001, 'User rejected the request.']],
  [
    'with a node that has died',
    ({ node }) => {
      node.faults = { isBlockhashValid: { status: 500 }, getGenesisHash: { status: 500 } };
    },
    [-32000, 'The Solana node did not answer.'],
  ],
])('%s nothing leaves', async (what, change, error) => {
  const started = await startShop();
  const { chain, node, pay, payee, world } = started;
  // `isAsked` tells the test that the question is up, and `answer` holds it open, so the change
  // falls between asking and answering.
  const [answer, isAsked] = [Promise.withResolvers<boolean>(), Promise.withResolvers<void>()];
  world.answer = () => {
    isAsked.resolve();
    return answer.promise;
  };
  // Not awaited yet: it cannot end before `answer` is resolved further down.
  const paying = pay();
  await isAsked.promise;
  await change(started);
  // Yes in all rows but the first, so there it is the change, and not a refusal, that has to stop
  // the payment.
  answer.resolve(what !== 'after a no');
  const { error: given } = await paying;
  expect([given.code, given.message]).toEqual(error);
  // Had anything been sent, these blocks would give it time to land before the balance is read.
  chain.mine(3);
  expect(node.requests).not.toContain('sendTransaction');
  expect(chain.balanceOf(payee)).toBe(0n);
});
