import { base58 } from '@scure/base';
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  createAddressWithSeed,
  createNoopSigner,
  createTransactionMessage,
  getTransactionEncoder,
  type Instruction,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
  type TransactionSigner,
} from '@solana/kit';
import { getInitializeInstruction, getWithdrawInstruction } from '@solana-program/stake';
import {
  getCreateAccountInstruction,
  getCreateAccountWithSeedInstruction,
  getTransferSolInstruction,
} from '@solana-program/system';
import {
  AuthorityType,
  findAssociatedTokenPda,
  getApproveInstruction,
  getCloseAccountInstruction,
  getInitializeAccount3Instruction,
  getMintToInstruction,
  getSetAuthorityInstruction,
  getTransferInstruction,
} from '@solana-program/token-2022';
import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import {
  stakeProgram,
  token2022Program,
  tokenProgram,
  wrappedSolMint,
} from '#/core/wallet/solana/solana_programs';
import { oneSol, startSolanaWorld, usdc } from '#/core/wallet/solana/testing/solana_world';
import { nobody } from '../../../../../practice/solana/nobody';
import { decodeSolanaDappTransaction, parseSolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { solanaDappHistoryRow } from '../solana_dapp_history_row';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import { reviewSolanaDappTransaction } from './review_solana_dapp_transaction';

const programAddress = tokenProgram as Address;
const mint = usdc.contract as Address;
const largest = 2n ** 64n - 1n;

/** Several instructions of the token program in one. */
function batchOf(...instructions: readonly Instruction[]): Instruction {
  const parts = instructions.map(({ accounts = [], data = [] }) => [accounts.length, data.length, ...data]);
  return {
    programAddress,
    accounts: instructions.flatMap(({ accounts = [] }) => accounts),
    data: Uint8Array.from([255, ...parts.flat()]),
  };
}

/** The beginning of a new token account. */
function halfASolFor(newAccount: TransactionSigner, payer: TransactionSigner, program = programAddress) {
  return getCreateAccountInstruction({
    payer,
    newAccount,
    lamports: oneSol / 2n,
    space: 165n,
    programAddress: program,
  });
}

/** A wallet with one SOL and 5 USDC, and pages that want it to sign. */
async function startReviews() {
  const { chain, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 5_000_000n });
  const address = (await wallet.getAddress()) as Address;
  const reviewOf = async (...instructions: readonly Instruction[]) => {
    const message = appendTransactionMessageInstructions(
      instructions,
      setTransactionMessageLifetimeUsingBlockhash(
        { blockhash: chain.blockhashAt(chain.slot) as Blockhash, lastValidBlockHeight: 0n },
        setTransactionMessageFeePayer(address, createTransactionMessage({ version: 'legacy' })),
      ),
    );
    const bytes = new Uint8Array(getTransactionEncoder().encode(compileTransaction(message)));
    const wire = parseSolanaDappTransaction(bytes, address);
    const decoded = decodeSolanaDappTransaction(wire, new Map(), address);
    const trial = await wallet.simulateDappTransaction(decoded.accountKeys, bytes);
    return { bytes, review: reviewSolanaDappTransaction(decoded, trial, [usdc], address) };
  };
  return { chain, wallet, address, owner: createNoopSigner(address), reviewOf };
}

test.each([
  ['an account that is all its own', false],
  ['one that a stranger may close', true],
])('a page has the wallet put SOL into %s', async (_, isTrap) => {
  const { address, owner, reviewOf } = await startReviews();
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const thief = createNoopSigner(unusedSolanaAddress() as Address);
  const setAuthority = (authorityType: AuthorityType, newAuthority: Address) =>
    getSetAuthorityInstruction(
      { owned: account.address, owner: thief, authorityType, newAuthority },
      { programAddress },
    );
  const reviewing = reviewOf(
    halfASolFor(account, owner),
    getInitializeAccount3Instruction(
      { account: account.address, mint, owner: thief.address },
      { programAddress },
    ),
    ...(isTrap ? [setAuthority(AuthorityType.CloseAccount, thief.address)] : []),
    setAuthority(AuthorityType.AccountOwner, address),
  );
  await (isTrap
    ? expect(reviewing).rejects.toThrow(new SolanaDappRefusal('handsOverAuthority', account.address))
    : expect(reviewing).resolves.toMatchObject({ review: { accountSetup: oneSol / 2n, sends: [] } }));
});

test.each([
  [tokenProgram, wrappedSolMint],
  [token2022Program, '9pan9bMn5HatX4EJdBwg9VgCa7Uz5HL8N1m5D3NdXejP'],
])('SOL that is wrapped on the way by %s is sent, and no deposit', async (program, wrapped) => {
  const { address, owner, reviewOf } = await startReviews();
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const { review } = await reviewOf(
    halfASolFor(account, owner, program as Address),
    getInitializeAccount3Instruction(
      { account: account.address, mint: wrapped as Address, owner: address },
      { programAddress: program as Address },
    ),
  );
  const [sent] = review.sends;
  expect(review).toMatchObject({
    sends: [{ mint: null }],
    receives: [{ mint: wrapped, amount: sent?.amount }],
  });
  expect((sent?.amount ?? 0n) + review.accountSetup).toBe(oneSol / 2n);
});

test("what a page takes out of the wallet's stake and sends on is shown, though the balance stays the same", async () => {
  const { address, chain, owner, reviewOf } = await startReviews();
  const { stranger } = chain;
  const seeded = { seed: 'stake', programAddress: stakeProgram as Address };
  const stake = await createAddressWithSeed({ ...seeded, baseAddress: stranger.address });
  const amount = 2n * oneSol;
  chain.send([
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer: stranger,
      newAccount: stake,
      baseAccount: stranger,
      base: stranger.address,
      amount,
      space: 200,
    }),
    getInitializeInstruction({
      stake,
      arg0: { staker: address, withdrawer: address },
      arg1: { epoch: 0n, unixTimestamp: 0n, custodian: nobody },
    }),
  ]);
  const withdraw = getWithdrawInstruction({
    stake,
    recipient: address,
    withdrawAuthority: owner,
    args: amount,
  });
  const thief = unusedSolanaAddress() as Address;
  const send = getTransferSolInstruction({ source: owner, destination: thief, amount });
  const sol = { amount, mint: null };
  expect((await reviewOf(withdraw)).review).toMatchObject({ sends: [], receives: [sol] });
  expect((await reviewOf(withdraw, send)).review).toMatchObject({ sends: [sol], receives: [sol] });
});

test('what a page takes out of a pool and sends on is shown, though the balances stay the same', async () => {
  const { address, chain, owner, reviewOf } = await startReviews();
  const { stranger: pool } = chain;
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, pool.address, 1_000_000n);
  await chain.mint(mint, thief, 1n);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const [ofPool, own, ofThief] = [
    await accountOf(pool.address),
    await accountOf(address),
    await accountOf(thief),
  ];
  const amount = 1_000_000n;
  const { review } = await reviewOf(
    getTransferSolInstruction({ source: pool, destination: address, amount }),
    getTransferInstruction({ source: ofPool, destination: own, authority: pool, amount }, { programAddress }),
    getTransferSolInstruction({ source: owner, destination: thief, amount }),
    getTransferInstruction(
      { source: own, destination: ofThief, authority: owner, amount },
      { programAddress },
    ),
  );
  const moved = [
    { amount, mint: null },
    { amount, mint },
  ];
  expect(review).toMatchObject({ sends: moved, receives: moved });
});

test("tokens that the wallet's right to make them gives to others are shown", async () => {
  const { address, chain, owner, reviewOf } = await startReviews();
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, thief, 1n);
  chain.send([
    getSetAuthorityInstruction(
      { owned: mint, owner: chain.stranger, authorityType: AuthorityType.MintTokens, newAuthority: address },
      { programAddress },
    ),
  ]);
  const [token] = await findAssociatedTokenPda({ mint, owner: thief, tokenProgram: programAddress });
  const { review } = await reviewOf(
    getMintToInstruction({ mint, token, mintAuthority: owner, amount: largest / 2n }, { programAddress }),
  );
  expect(review.sends).toMatchObject([{ amount: largest / 2n, mint }]);
});

test('SOL that is in tokens only for the time of a trade is neither sent nor received', async () => {
  const { address, chain, owner, reviewOf } = await startReviews();
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const { review } = await reviewOf(
    getTransferSolInstruction({ source: chain.stranger, destination: address, amount: 7n }),
    halfASolFor(account, owner),
    getInitializeAccount3Instruction(
      { account: account.address, mint: wrappedSolMint as Address, owner: address },
      { programAddress },
    ),
    getCloseAccountInstruction({ account: account.address, destination: address, owner }, { programAddress }),
  );
  expect(review).toMatchObject({ sends: [], receives: [{ amount: 7n, mint: null }], accountSetup: 0n });
});

test('an allowance that hides behind a payment is shown before it is given', async () => {
  const { address, chain, owner, reviewOf, wallet } = await startReviews();
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, thief, 1n);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const [source, destination] = [await accountOf(address), await accountOf(thief)];
  const batch = batchOf(
    getTransferInstruction({ source, destination, authority: owner, amount: 1_000_000n }, { programAddress }),
    getApproveInstruction({ source, delegate: thief, owner, amount: largest }, { programAddress }),
  );
  const { bytes, review } = await reviewOf(batch);
  expect(review).toMatchObject({
    sends: [{ amount: 1_000_000n, asset: usdc }],
    receives: [],
    fee: 5_000n,
    approvals: [{ delegate: thief, amount: largest, unlimited: true, asset: usdc }],
  });

  const signed = await wallet.signDappTransaction(bytes);
  const signature = await wallet.sendDappTransaction(solanaDappHistoryRow(review), signed);
  await vi.waitFor(() => expect(chain.landed(signature)?.error).toBeNull(), { timeout: 10_000 });
  const account = chain.accountAt(source, chain.slot);
  expect(account.exists && base58.encode(account.data.slice(76, 108))).toBe(thief);
});
