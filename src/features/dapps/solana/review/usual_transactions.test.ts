/*
 * Runs whole trades and payments through the review on a test chain and compares what it shows.
 * `startMarket` prepares a pool with both tokens and a site with an account for its fee, and
 * returns builders for the instructions. Each row of the table builds steps from them, and the
 * review of these steps must show the listed amounts. The second test is about payees: which
 * address a payment names, and what has no payee at all.
 */
import { type Address, createNoopSigner, type TransactionSigner } from '@solana/kit';
import { getCreateAccountInstruction, getTransferSolInstruction } from '@solana-program/system';
import {
  findAssociatedTokenPda,
  getBurnInstruction,
  getCloseAccountInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
  getInitializeAccount3Instruction,
  getSyncNativeInstruction,
  getTransferInstruction,
} from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { tokenProgram, wrappedSolMint } from '#/core/wallet/solana/solana_programs';
import { usdc } from '#/core/wallet/solana/testing/solana_world';
import { type ReviewedStep, startSolanaReviews } from '../../testing/solana_reviews';

/**
 * The builders come from the token-2022 client and address that newer program unless told
 * otherwise. Accounts of the two programs differ in address even for the same owner and mint, so
 * this goes into each token instruction here.
 */
const older = { programAddress: tokenProgram as Address };
const [dollars, wrapped] = [usdc.contract, wrappedSolMint] as [Address, Address];

/** A program that trades SOL for USDC, and a site that takes a fee for leading there. */
async function startMarket() {
  const started = await startSolanaReviews();
  const { address, chain, owner } = started;
  const { stranger: pool } = chain;
  const site = unusedSolanaAddress() as Address;
  // The address follows from owner, token program and mint, so it can be told before the account
  // exists.
  const accountOf = async (mint: Address, holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: older.programAddress }))[0];
  // Idempotent, so it also passes where the account is there already. The payer bears the deposit
  // and needn't be the holder.
  const open = async (holder: Address, payer: TransactionSigner) =>
    getCreateAssociatedTokenIdempotentInstruction({
      payer,
      ata: await accountOf(wrapped, holder),
      owner: holder,
      mint: wrapped,
      tokenProgram: older.programAddress,
    });
  // The order matters: lamports that arrive in the account count as tokens only once the sync has
  // run.
  const wrap = async (holder: Address, source: TransactionSigner, amount: bigint) => {
    const account = await accountOf(wrapped, holder);
    return [
      getTransferSolInstruction({ source, destination: account, amount }),
      getSyncNativeInstruction({ account }, older),
    ] as const;
  };
  await chain.mint(dollars, pool.address, 1_000_000_000n);
  // The accounts have to be open before anything is wrapped or paid into them. The pool ends up
  // with 1_000_000_000 units of each token, far more than the 75_000 or 500_000 that a trade
  // takes.
  chain.send([
    await open(pool.address, pool),
    await open(site, pool),
    ...(await wrap(pool.address, pool, 1_000_000_000n)),
  ]);
  return {
    ...started,
    pool,
    site,
    /** Also for what somebody else paid in earlier. */
    wrap: (amount: bigint, payer: TransactionSigner = owner) => wrap(address, payer, amount),
    open: (payer: TransactionSigner = owner) => open(address, payer),
    // Closing turns what is left back into SOL, deposit included. After buying 500_000 and paying
    // the site 1_000, the wallet gets 499_000 and the deposit.
    close: async () =>
      getCloseAccountInstruction(
        { account: await accountOf(wrapped, address), destination: address, owner },
        older,
      ),
    // The source is the account of whoever signs, so the same builder serves both sides of a
    // trade.
    move: async (mint: Address, authority: TransactionSigner, to: Address, amount: bigint) =>
      getTransferInstruction(
        {
          source: await accountOf(mint, authority.address),
          destination: await accountOf(mint, to),
          authority,
          amount,
        },
        older,
      ),
  };
}

type Market = Awaited<ReturnType<typeof startMarket>>;

/**
 * A null mint stands for SOL itself, as opposed to the wrapped token, which has a mint.
 */
const sol = (amount: bigint) => ({ amount, mint: null });
const usd = (amount: bigint) => ({ amount, mint: dollars });

// In the first row 500_000 lamports are wrapped, then leave as 1_000 for the site and 499_000 for
// the pool. The account opens and closes on the way, so its deposit comes back and the sale shows
// once, as SOL.
test.each<readonly [string, (market: Market) => Promise<readonly ReviewedStep[]>, object]>([
  [
    'selling SOL',
    async ({ address, close, move, open, owner, pool, site, wrap }) => [
      await open(),
      ...(await wrap(500_000n)),
      await move(wrapped, owner, site, 1_000n),
      [await move(wrapped, owner, pool.address, 499_000n), await move(dollars, pool, address, 75_000n)],
      await close(),
    ],
    { sends: [sol(500_000n)], taken: [sol(500_000n)], payees: [], receives: [usd(75_000n)] },
  ],
  [
    'buying SOL',
    async ({ address, close, move, open, owner, pool, site }) => [
      await open(),
      [await move(dollars, owner, pool.address, 75_000n), await move(wrapped, pool, address, 500_000n)],
      await move(wrapped, owner, site, 1_000n),
      await close(),
    ],
    // The site's fee is its own payment.
    { sends: [sol(1_000n), usd(75_000n)], taken: [usd(75_000n)], receives: [sol(500_000n)] },
  ],
  [
    'selling SOL that was a token before',
    async ({ address, chain, close, move, open, owner, pool, site, wrap }) => {
      // Sent ahead, so the wrapped tokens are there before the reviewed transaction starts and
      // count as tokens that leave. The pool paid the deposit, which the closing brings to the
      // wallet as SOL.
      chain.send([await open(pool), ...(await wrap(500_000n, pool))]);
      return [
        await move(wrapped, owner, site, 1_000n),
        [await move(wrapped, owner, pool.address, 499_000n), await move(dollars, pool, address, 75_000n)],
        await close(),
      ];
    },
    { sends: [{ amount: 500_000n, mint: wrapped }], receives: [{ mint: null }, usd(75_000n)] },
  ],
  [
    'a payment into an account that a program opens first',
    async ({ address, move, open, pool }) => [[await open(), await move(wrapped, pool, address, 500_000n)]],
    { sends: [], receives: [{ amount: 500_000n, mint: wrapped }] },
  ],
])('%s shows no amount twice, whatever it passes through', async (_, build, changes) => {
  const market = await startMarket();
  const { review } = await market.reviewOf(...(await build(market)));
  // Spread last, so these hold for all rows. Fields that a row leaves out, such as `payees` in
  // most, aren't compared.
  const none = { approvals: [], upgrades: [], roomForOthers: 0, mayBringLess: false };
  expect(review).toMatchObject({ ...changes, ...none });
});

test('a payment names the wallet that has the account for its tokens, unless that can change hands', async () => {
  const { address, chain, move, owner, pool, reviewOf } = await startMarket();
  const payeesOf = async (...steps: ReviewedStep[]) => (await reviewOf(...steps)).review.payees;
  const payment = await move(dollars, owner, pool.address, 75_000n);
  expect(await payeesOf(payment)).toMatchObject([{ ...usd(75_000n), address: pool.address }]);
  // A transfer lists source, destination and authority in this order, so the second is the pool's
  // token account.
  const [, { address: ata }] = payment.accounts;
  const account = chain.accountAt(ata, chain.slot);
  // Gets a copy of the pool's account at an address that isn't derived from its owner. The review
  // then has to name the account itself, not the pool.
  const lent = unusedSolanaAddress() as Address;
  if (account.exists) {
    chain.setAccount({ ...account, address: lent });
  }
  const [source] = payment.accounts;
  const amount = 75_000n;
  const order = { source: source.address, destination: lent, authority: owner, amount };
  expect(await payeesOf(getTransferInstruction(order, older))).toMatchObject([{ address: lent }]);
  // Neither has a payee: one pays the wallet itself, the other destroys the tokens.
  const toItself = getTransferSolInstruction({ source: owner, destination: address, amount });
  const burn = getBurnInstruction(
    { account: source.address, mint: dollars, authority: owner, amount },
    older,
  );
  expect([await payeesOf(toItself), await payeesOf(burn)]).toEqual([[], []]);
  // With something else that leaves, and isn't paid to anybody.
  const newAccount = createNoopSigner(unusedSolanaAddress() as Address);
  // SOL goes into a new token account that the wallet owns. It leaves the balance, yet the payment
  // of dollars must remain the one payee listed.
  const lockedUp = [
    getCreateAccountInstruction({
      payer: owner,
      newAccount,
      lamports: 10_000_000n,
      space: 165n,
      programAddress: tokenProgram as Address,
    }),
    getInitializeAccount3Instruction({ account: newAccount.address, mint: dollars, owner: address }, older),
  ];
  expect(await payeesOf(...lockedUp, payment)).toMatchObject([{ ...usd(75_000n), address: pool.address }]);
});
