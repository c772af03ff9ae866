/*
 * Has Solana dapp transactions reviewed against a test chain and checks which rows the review
 * shows. Each test starts a world of its own, brings accounts into the state it needs, and then
 * hands instructions to reviewOf. A step in an array of its own stands for what a program calls, a
 * bare one for an instruction of the page itself. Several cases leave the wallet's balances
 * unchanged on purpose, so that the expected rows can't come from balances alone. Expected lists
 * fix their length too, as toMatchObject wants arrays of equal size.
 */
import { base58 } from '@scure/base';
import {
  AccountRole,
  type Address,
  createAddressWithSeed,
  createNoopSigner,
  type Instruction,
  lamports,
  type TransactionSigner,
} from '@solana/kit';
import {
  getDelegateStakeInstruction,
  getInitializeInstruction,
  getMoveLamportsInstruction,
  getSplitInstruction,
  getWithdrawInstruction,
} from '@solana-program/stake';
import {
  getAllocateInstruction,
  getAssignInstruction,
  getCreateAccountInstruction,
  getCreateAccountWithSeedInstruction,
  getTransferSolInstruction,
} from '@solana-program/system';
import {
  AuthorityType,
  findAssociatedTokenPda,
  getApproveInstruction,
  getBurnInstruction,
  getCloseAccountInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
  getInitializeAccount3Instruction,
  getInitializeMint2Instruction,
  getMintToInstruction,
  getRevokeInstruction,
  getSetAuthorityInstruction,
  getTransferInstruction,
  getUpdateTransferHookInstruction,
} from '@solana-program/token-2022';
import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import {
  stakeProgram,
  systemProgram,
  token2022Program,
  tokenProgram,
  wrappedSolMint,
} from '#/core/wallet/solana/solana_programs';
import { oneSol, usdc } from '#/core/wallet/solana/testing/solana_world';
import { nobody } from '../../../../../practice/solana/nobody';
import { startSolanaReviews } from '../../testing/solana_reviews';
import { upgradeableLoaderProgram } from '../effects/solana_effects_of';
import { solanaDappHistoryRow } from '../solana_dapp_history_row';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import { largestDeposit } from './account_setup_in';

const programAddress = tokenProgram as Address;
const mint = usdc.contract as Address;
/**
 * The highest value of an unsigned 64-bit integer, which is how the token program stores amounts.
 * An allowance this large is expected to be shown as unlimited.
 */
const largest = 2n ** 64n - 1n;

/** Several instructions of the token program in one. */
function batchOf(...instructions: readonly Instruction[]): Instruction {
  // Each part is its number of accounts, its number of data bytes, and then those bytes. A
  // transfer with 3 accounts and 9 bytes becomes 3, 9 and its data. Both counts have to fit into
  // one byte, as Uint8Array would wrap larger ones without an error. The accounts follow in the
  // same order, since only the counts tell which part they belong to.
  const parts = instructions.map(({ accounts = [], data = [] }) => [accounts.length, data.length, ...data]);
  return {
    programAddress,
    accounts: instructions.flatMap(({ accounts = [] }) => accounts),
    data: Uint8Array.from([255, ...parts.flat()]),
  };
}

/** The beginning of a new token account. */
function halfASolFor(newAccount: TransactionSigner, payer: TransactionSigner, program = programAddress) {
  // Half a SOL is far more than 165 bytes need as a deposit, so a test can tell the deposit from
  // the rest. The account has neither mint nor owner yet: an initialize instruction of the same
  // program has to follow in the same transaction.
  return getCreateAccountInstruction({
    payer,
    newAccount,
    lamports: oneSol / 2n,
    space: 165n,
    programAddress: program,
  });
}

// The wallet pays for an account that begins as the thief's and becomes the wallet's in the last
// step. A new owner does not remove the close authority of an account with ordinary tokens, so in
// the second case the thief could still close it and take the SOL.
test.each([
  ['an account that is all its own', false],
  ['one that a stranger may close', true],
])('a page has the wallet put SOL into %s', async (_, isTrap) => {
  const { address, owner, reviewOf } = await startSolanaReviews();
  // A no-op signer marks an address as one that has to sign, without adding a signature, so no key
  // is needed for a review.
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const thief = createNoopSigner(unusedSolanaAddress() as Address);
  const setAuthority = (authorityType: AuthorityType, newAuthority: Address) =>
    getSetAuthorityInstruction(
      { owned: account.address, owner: thief, authorityType, newAuthority },
      { programAddress },
    );
  // The order counts: the thief can name a close authority only while still the owner, so the
  // change of owner comes last.
  const reviewing = reviewOf(
    halfASolFor(account, owner),
    getInitializeAccount3Instruction(
      { account: account.address, mint, owner: thief.address },
      { programAddress },
    ),
    ...(isTrap ? [setAuthority(AuthorityType.CloseAccount, thief.address)] : []),
    setAuthority(AuthorityType.AccountOwner, address),
  );
  // The account holds USDC and not wrapped SOL, so paidOut takes only largestDeposit of the
  // 500_000_000 lamports for a deposit. The rest would lie in an account that has no use for it,
  // and is shown as sent.
  await (isTrap
    ? expect(reviewing).rejects.toThrow(new SolanaDappRefusal('handsOverAuthority', account.address))
    : expect(reviewing).resolves.toMatchObject({
        review: { accountSetup: largestDeposit, sends: [{ amount: oneSol / 2n - largestDeposit }] },
      }));
});

// Each of the two token programs has its own mint for wrapped SOL, and the review has to know
// both.
test.each([
  [tokenProgram, wrappedSolMint],
  [token2022Program, '9pan9bMn5HatX4EJdBwg9VgCa7Uz5HL8N1m5D3NdXejP'],
])('SOL that is wrapped on the way by %s is sent, and no deposit', async (program, wrapped) => {
  const { address, owner, reviewOf } = await startSolanaReviews();
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const { review } = await reviewOf(
    halfASolFor(account, owner, program as Address),
    getInitializeAccount3Instruction(
      { account: account.address, mint: wrapped as Address, owner: address },
      { programAddress: program as Address },
    ),
  );
  // Read from the review itself, so the test fixes that as much is received in wrapped SOL as is
  // sent in SOL, and not how large the deposit is.
  const [sent] = review.sends;
  expect(review).toMatchObject({
    sends: [{ mint: null }],
    receives: [{ mint: wrapped, amount: sent?.amount }],
  });
  // Nothing may get lost between the two rows. If 2_039_280 lamports are the deposit, for example,
  // 497_960_720 have to be sent.
  expect((sent?.amount ?? 0n) + review.accountSetup).toBe(oneSol / 2n);
});

// The wallet controls a stake that a stranger paid for. Withdrawing, delegating, splitting and
// moving it are each reviewed, and last a new stake from the wallet's own SOL, which has to look
// like a payment instead.
test("what a page does with the wallet's stake is shown, though the balance stays the same", async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger } = chain;
  // An address made from a seed needs the signature of its base only, so these stakes have no keys
  // of their own. Different payers get different addresses from the same seed.
  const seeded = { seed: 'stake', programAddress: stakeProgram as Address };
  const stakeOf = (payer: TransactionSigner) =>
    createAddressWithSeed({ ...seeded, baseAddress: payer.address });
  // Creates the account first and then makes it a stake; a caller that needs an account without
  // stake data takes the first step only. With both lock fields at zero no lock is in force, so
  // the custodian has no say.
  const open = (payer: TransactionSigner, newAccount: Address, amount: bigint) => [
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer,
      newAccount,
      baseAccount: payer,
      base: payer.address,
      amount,
      space: 200,
    }),
    getInitializeInstruction({
      stake: newAccount,
      arg0: { staker: address, withdrawer: address },
      arg1: { epoch: 0n, unixTimestamp: 0n, custodian: nobody },
    }),
  ];
  const [stake, ownStake] = [await stakeOf(stranger), await stakeOf(owner)];
  const amount = 2n * oneSol;
  // Lands before any review, so the wallet already controls 2 SOL that never were in its own
  // balance.
  chain.send(open(stranger, stake, amount));
  // The stake was never delegated, so all of it can be withdrawn at once, including what the
  // account needs as a reserve.
  const withdraw = getWithdrawInstruction({
    stake,
    recipient: address,
    withdrawAuthority: owner,
    args: amount,
  });
  const thief = unusedSolanaAddress() as Address;
  // Sends on exactly what the withdrawal brings, so that apart from the fee the wallet's balance
  // ends where it began.
  const send = getTransferSolInstruction({ source: owner, destination: thief, amount });
  const sol = { amount, mint: null };
  // Nobody may take it for a payment from the thief.
  const released = { receives: [], unstaked: amount };
  expect((await reviewOf(withdraw)).review).toMatchObject({ sends: [], ...released });
  // The transfer is a row of its own though the balance hides it: paidOut reads the wallet's
  // instruction, and releasedSol reports the same 2 SOL as unstaked.
  expect((await reviewOf(withdraw, send)).review).toMatchObject({ sends: [sol], ...released });

  const vote = chain.validators[0]?.vote as Address;
  const delegate = (account: Address) =>
    getDelegateStakeInstruction({ stake: account, vote, stakeAuthority: owner });
  // Delegating moves no lamports out of the stake account, so only the flag can tell the user
  // about it.
  expect((await reviewOf(delegate(stake))).review).toMatchObject({ sends: [], movesStake: true });
  const opening = open(owner, ownStake, oneSol / 100n);
  // Takes 1.99 of the 2 SOL. The 0.01 SOL left behind still covers the reserve of a stake account,
  // without which the split would fail.
  const args = amount - oneSol / 100n;
  const split = getSplitInstruction({ stake, splitStake: ownStake, stakeAuthority: owner, args });
  const move = getMoveLamportsInstruction({
    sourceStake: stake,
    destinationStake: ownStake,
    stakeAuthority: owner,
    args,
  });
  // A split wants a target that isn't initialized yet, and moving lamports wants one that is
  // already a stake with the same authorities. That is why only the first opening step goes with
  // the split.
  for (const steps of [
    [...opening.slice(0, 1), split],
    [...opening, move],
  ]) {
    // What is delegated here came out of an existing stake, and only 0.01 SOL out of the wallet,
    // so it has to count as moved stake although the account is new.
    const moved = await reviewOf(...steps, delegate(ownStake));
    expect(moved.review).toMatchObject({ movesStake: true });
  }
  // Gives the wallet the 2 SOL that the next transaction has it put into a stake.
  chain.pay(address, amount);
  const { review } = await reviewOf(...open(owner, ownStake, amount), delegate(ownStake));
  // All of this stake was paid by the wallet in the same transaction. It is a sent row already, so
  // the flag stays off.
  expect(review).toMatchObject({ sends: [sol], movesStake: false });
});

// Each row gives the terms of the lock, who has to be named as payee, and optionally how the
// account is emptied before it becomes a stake. A lock until 1n is long over, while 4_102_444_800n
// is the start of the year 2100. So a thief as custodian matters in the fourth case and not in the
// first, where the lock is 0n. Where the payee is "stake", the new account's own address is shown.
test.each([
  ['the wallet', { withdrawer: 'own', unlocksAt: 0n, custodian: 'thief' }, 'own'],
  ['whoever may withdraw it', { withdrawer: 'thief', unlocksAt: 0n, custodian: 'own' }, 'thief'],
  ['the same, when its lock is over', { withdrawer: 'thief', unlocksAt: 1n, custodian: 'own' }, 'thief'],
  ['whoever keeps it locked', { withdrawer: 'own', unlocksAt: 4_102_444_800n, custodian: 'thief' }, 'thief'],
  ['nobody else by name', { withdrawer: 'thief', unlocksAt: 1n, custodian: 'shop' }, 'stake'],
  [
    'whoever has its key until then',
    { withdrawer: 'own', unlocksAt: 0n, custodian: 'own' },
    'stake',
    'stake',
  ],
  ['the same before it is a stake', { withdrawer: 'own', unlocksAt: 0n, custodian: 'own' }, 'stake', 'plain'],
] as const)(
  'a new stake goes to %s',
  async (_, { custodian, unlocksAt, withdrawer }, payee, emptiedAs: 'stake' | 'plain' | null = null) => {
    const { address, owner, reviewOf } = await startSolanaReviews();
    const [thief, shop, key] = [0, 1, 2].map(unusedSolanaAddress) as [Address, Address, Address];
    // Turns the words of the table into addresses, both for the instructions and for the expected
    // payee.
    const people = { own: address, thief, shop, stake: key };
    const stake = createNoopSigner(key);
    const amount = oneSol / 2n;
    // Leaves 2_282_880 lamports, the rent-exempt minimum for 200 bytes, so that the account can
    // still be initialized. The other 497_717_120 go to the thief.
    const loot = amount - 2_282_880n;
    const program = stakeProgram as Address;
    // Two ways in which the account's key can take SOL out before there is a withdrawer. A stake
    // account that isn't initialized pays out on its own signature. A plain account belongs to the
    // system program, which moves SOL only out of accounts without data, so the transfer comes
    // before space is allocated and the stake program becomes the owner.
    const steps = {
      stake: [getWithdrawInstruction({ stake: key, recipient: thief, withdrawAuthority: stake, args: loot })],
      plain: [
        getTransferSolInstruction({ source: stake, destination: thief, amount: loot }),
        getAllocateInstruction({ newAccount: stake, space: 200n }),
        getAssignInstruction({ account: stake, programAddress: program }),
      ],
    };
    const isPlain = emptiedAs === 'plain';
    // Emptying has to come before initializing, as from then on the withdrawer decides and no
    // longer the account's key.
    const { review } = await reviewOf(
      getCreateAccountInstruction({
        payer: owner,
        newAccount: stake,
        lamports: amount,
        space: isPlain ? 0 : 200,
        programAddress: isPlain ? (systemProgram as Address) : program,
      }),
      ...(emptiedAs ? steps[emptiedAs] : []),
      getInitializeInstruction({
        stake: key,
        arg0: { staker: address, withdrawer: people[withdrawer] },
        arg1: { epoch: 0n, unixTimestamp: unlocksAt, custodian: people[custodian] },
      }),
    );
    // The full 500_000_000 lamports are expected, also where most of them went on to the thief.
    // The wallet signs only for the first payment, and a stake is no token account whose deposit
    // would be taken off.
    expect(review.payees).toMatchObject([{ address: people[payee], amount }]);
  },
);

// The wallet changes the transfer hook of a mint, which moves nothing. Since no balance gives it
// away, the flag is the only sign that something wasn't understood.
test('what can not be read counts as unseen, also where the program is known', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const mint = unusedSolanaAddress() as Address;
  const hook = { __kind: 'TransferHook', authority: address, programId: nobody } as const;
  chain.addToken(mint, { decimals: 0, extensions: [hook] });
  const programId = unusedSolanaAddress() as Address;
  const update = getUpdateTransferHookInstruction({ mint, authority: owner, programId });
  // The same change once directly and once inside a batch. The batch is redirected to the program
  // of the update, as batchOf addresses the older token program.
  for (const step of [update, { ...batchOf(update), programAddress: update.programAddress }]) {
    expect((await reviewOf(step)).review).toMatchObject({ sends: [], usesUnknownProgram: true });
  }
  const [source] = await findAssociatedTokenPda({
    mint: usdc.contract as Address,
    owner: address,
    tokenProgram: programAddress,
  });
  // A counterexample: this step moves nothing either, but it can be read, so the flag has to stay
  // off.
  const revoke = getRevokeInstruction({ source, owner }, { programAddress });
  expect((await reviewOf(revoke)).review).toMatchObject({ usesUnknownProgram: false });
});

// Handing over the right to make tokens is refused, except for a mint that the same transaction
// has created before.
test('whoever makes a collectible may hand its token over, and no other one', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const older = { programAddress };
  const [made, had] = [unusedSolanaAddress() as Address, unusedSolanaAddress() as Address];
  // 82 bytes are the size of a mint without extensions, and the wallet becomes its mint authority.
  // The payer's SOL covers just the deposit, which is the one row expected below.
  const open = (payer: TransactionSigner, newAccount: Address) => [
    getCreateAccountInstruction({
      payer,
      newAccount: createNoopSigner(newAccount),
      lamports: chain.rentFor(82),
      space: 82n,
      programAddress,
    }),
    getInitializeMint2Instruction({ mint: newAccount, decimals: 0, mintAuthority: address }, older),
  ];
  chain.addToken(had, { decimals: 0 });
  const handOver = (owned: Address) =>
    getSetAuthorityInstruction(
      {
        owned,
        owner,
        authorityType: AuthorityType.MintTokens,
        newAuthority: unusedSolanaAddress() as Address,
      },
      older,
    );
  // The exception holds for the page's own instruction as well as for one that a program calls.
  for (const step of [handOver(made), [handOver(made)]]) {
    const { review } = await reviewOf(...open(owner, made), step);
    expect(review.sends).toMatchObject([{ mint: null }]);
  }
  // Until then it can be an account with the wallet's tokens.
  await expect(reviewOf(handOver(made), ...open(owner, made))).rejects.toThrow('handsOverAuthority');
  // Makes the wallet the authority of the older mint. Without this the wallet would have no right
  // to hand over, and the refusal below would prove nothing.
  chain.send([
    getSetAuthorityInstruction(
      { owned: had, owner: chain.stranger, authorityType: AuthorityType.MintTokens, newAuthority: address },
      older,
    ),
  ]);
  // Creating one mint in the transaction must not excuse handing over another that was there
  // before.
  await expect(reviewOf(...open(owner, made), [handOver(had)])).rejects.toThrow('handsOverAuthority');
});

// Closing the upload brings the wallet 2 SOL, and a program's call takes them away again. Only
// what releasedSol finds, the upload's balance before less that after, shows that anything came
// in.
test("what a program takes out of a developer's upload and keeps is shown", async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const [upload, thief] = [unusedSolanaAddress() as Address, unusedSolanaAddress() as Address];
  const amount = 2n * oneSol;
  // Ends with the wallet's address as the authority of the upload, which is what allows the wallet
  // to close it.
  const data = Uint8Array.from([1, 0, 0, 0, 1, ...base58.decode(address)]);
  const loader = upgradeableLoaderProgram as Address;
  chain.setAccount({
    address: upload,
    data,
    executable: false,
    lamports: lamports(amount),
    programAddress: loader,
    space: BigInt(data.length),
  });
  // The order of the accounts has a meaning: what is closed, who gets its SOL, and who may order
  // it. The wallet is both of the latter and so is listed twice.
  const close = {
    programAddress: loader,
    accounts: [
      { address: upload, role: AccountRole.WRITABLE },
      { address, role: AccountRole.WRITABLE },
      { address, role: AccountRole.READONLY_SIGNER },
    ],
    data: Uint8Array.of(5, 0, 0, 0),
  };
  const keep = getTransferSolInstruction({ source: owner, destination: thief, amount });
  const sol = { amount, mint: null };
  expect((await reviewOf(close)).review).toMatchObject({ sends: [], receives: [sol], mayBringLess: false });
  // In sum the wallet's balance changes by the fee only. Both rows have to be there, or the 2 SOL
  // would vanish unseen.
  expect((await reviewOf(close, [keep])).review).toMatchObject({ sends: [sol], receives: [sol] });
});

test('who closes a program of theirs, or gives up control of it or a token, is told', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const [program, code] = [unusedSolanaAddress() as Address, unusedSolanaAddress() as Address];
  const loader = upgradeableLoaderProgram as Address;
  // The first account points to the second, which holds the code and names the wallet as its
  // authority. The review can learn only from this state whose program it is.
  const states: readonly (readonly [Address, readonly number[]])[] = [
    [program, [2, 0, 0, 0, ...base58.decode(code)]],
    [code, [3, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, ...base58.decode(address)]],
  ];
  for (const [account, state] of states) {
    chain.setAccount({
      address: account,
      data: Uint8Array.from(state),
      executable: false,
      lamports: lamports(oneSol),
      programAddress: loader,
      space: BigInt(state.length),
    });
  }
  // The instruction number is the first of four bytes, lowest byte first. Accounts keep the order
  // of the arguments, and the wallet's address is the only one marked as a signer.
  const order = (number: number, ...accounts: readonly Address[]): Instruction => ({
    programAddress: loader,
    accounts: accounts.map((account) => ({
      address: account,
      role: account === address ? AccountRole.WRITABLE_SIGNER : AccountRole.WRITABLE,
    })),
    data: Uint8Array.of(number, 0, 0, 0),
  });
  const endingsOf = async (...steps: readonly Instruction[]) => (await reviewOf(...steps)).review.endings;
  // The account with the code is what gets closed, but the ending names the program, given as the
  // last account, because that is what stops working.
  expect(await endingsOf(order(5, code, address, address, program))).toEqual([
    { kind: 'closed', address: program },
  ]);
  // No account follows the current authority, so there is no new one, and nobody can change the
  // code afterwards.
  expect(await endingsOf(order(4, code, address))).toEqual([{ kind: 'givenUp', address: code }]);
  const [account] = await findAssociatedTokenPda({ mint, owner: address, tokenProgram: programAddress });
  // Also sets an authority to nobody, but the owner of a token account can close it without a
  // close authority. The wallet loses nothing, so no ending may be shown.
  const noOtherCloses = getSetAuthorityInstruction(
    { owned: account, owner, authorityType: AuthorityType.CloseAccount, newAuthority: null },
    { programAddress },
  );
  expect(await endingsOf(noOtherCloses)).toEqual([]);
});

// The pool pays the wallet, and the wallet pays the thief as much, once in SOL and once in tokens.
// paidOut finds the last two transfers because the wallet is their authority.
test('what a page takes out of a pool and sends on is shown, though the balances stay the same', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger: pool } = chain;
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, pool.address, 1_000_000n);
  // One token is enough for the thief to have an account, which a transfer needs and doesn't open
  // by itself.
  await chain.mint(mint, thief, 1n);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const [ofPool, own, ofThief] = [
    await accountOf(pool.address),
    await accountOf(address),
    await accountOf(thief),
  ];
  // Used for lamports and for units of the token alike, so both pairs of transfers cancel out
  // exactly.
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

// The wallet is the mint's authority here but neither holds nor receives any of the new tokens, so
// its own balances don't change at all.
test("tokens that the wallet's right to make them gives to others are shown", async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, thief, 1n);
  chain.send([
    getSetAuthorityInstruction(
      { owned: mint, owner: chain.stranger, authorityType: AuthorityType.MintTokens, newAuthority: address },
      { programAddress },
    ),
  ]);
  const [token] = await findAssociatedTokenPda({ mint, owner: thief, tokenProgram: programAddress });
  // The supply is an unsigned 64-bit number as well and isn't zero any more, so making the largest
  // amount would overflow and fail. Half of it leaves room.
  const { review } = await reviewOf(
    getMintToInstruction({ mint, token, mintAuthority: owner, amount: largest / 2n }, { programAddress }),
  );
  expect(review.sends).toMatchObject([{ amount: largest / 2n, mint }]);
});

// First the wallet only burns tokens, then a program gives it as many before. The gift must not
// cancel the burn, since the program may not give anything when the transaction lands.
test('tokens that the wallet destroys are shown, though a program gives as many, this time', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger } = chain;
  const amount = 5_000_000n;
  await chain.mint(mint, stranger.address, amount);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const [account, source] = [await accountOf(address), await accountOf(stranger.address)];
  const give = { source, destination: account, authority: stranger, amount };
  const burn = getBurnInstruction({ account, mint, authority: owner, amount }, { programAddress });
  const tokens = [{ amount, mint }];
  expect((await reviewOf(burn)).review).toMatchObject({ sends: tokens, receives: [] });
  const { review } = await reviewOf([getTransferInstruction(give, { programAddress })], burn);
  expect(review).toMatchObject({ sends: tokens, receives: tokens });
});

// The wallet wraps half a SOL and closes the account again in the same transaction, which returns
// the deposit too. isClosed holds because the wallet orders the close and is also the one that
// gets the SOL.
test('SOL that is in tokens only for the time of a trade is neither sent nor received', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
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
  // Only the stranger's 7 lamports remain. They show that leaving out the 500_000_000 that went in
  // and came back doesn't hide what is really received.
  expect(review).toMatchObject({ sends: [], receives: [{ amount: 7n, mint: null }], accountSetup: 0n });
});

// Unlike in the first test, the account changes hands before the review, so its history isn't part
// of the transaction that the wallet is asked to sign.
test.each([
  ['one that is all its own', false],
  ['none that a stranger could close, and open anew for himself', true],
])('tokens go to an account that the wallet has just been given: %s', async (_, isTrap) => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger: thief } = chain;
  const seeded = { seed: 'trap', programAddress };
  const account = await createAddressWithSeed({ ...seeded, baseAddress: thief.address });
  const setAuthority = (authorityType: AuthorityType, newAuthority: Address) =>
    getSetAuthorityInstruction(
      { owned: account, owner: thief, authorityType, newAuthority },
      { programAddress },
    );
  // 2_039_280 lamports are the rent-exempt minimum for the 165 bytes. Ownership goes over last,
  // while the thief can still sign for the steps before.
  chain.send([
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer: thief,
      newAccount: account,
      baseAccount: thief,
      base: thief.address,
      amount: 2_039_280n,
      space: 165,
    }),
    getInitializeAccount3Instruction({ account, mint, owner: thief.address }, { programAddress }),
    ...(isTrap ? [setAuthority(AuthorityType.CloseAccount, thief.address)] : []),
    setAuthority(AuthorityType.AccountOwner, address),
  ]);
  const [source] = await findAssociatedTokenPda({ mint, owner: address, tokenProgram: programAddress });
  const moving = reviewOf(
    getTransferInstruction(
      { source, destination: account, authority: owner, amount: 5_000_000n },
      { programAddress },
    ),
  );
  // Another transaction can close it first, and then it may be anyone's.
  const tokens = [{ amount: 5_000_000n, mint }];
  // Even the harmless account gives a row on both sides. Its address comes from a seed and isn't
  // the wallet's associated one, so OwnAccounts doesn't count on it to last, while the balances
  // show the wallet as its owner.
  await (isTrap
    ? expect(moving).rejects.toThrow(new SolanaDappRefusal('handsOverAuthority', account))
    : expect(moving).resolves.toMatchObject({ review: { sends: tokens, receives: tokens } }));
});

test("tokens that the wallet pays out of a stranger's account are sent: it could have got the account by then", async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger: thief } = chain;
  const accomplice = unusedSolanaAddress() as Address;
  await chain.mint(mint, thief.address, 7n);
  await chain.mint(mint, accomplice, 1n);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const source = await accountOf(thief.address);
  // The allowance covers all 7 tokens, so the wallet can move them without owning the account.
  chain.send([
    getApproveInstruction({ source, delegate: address, owner: thief, amount: 7n }, { programAddress }),
  ]);
  const changesTo = async (holder: Address) => {
    const payment = { source, destination: await accountOf(holder), authority: owner, amount: 7n };
    const { receives, sends } = (await reviewOf(getTransferInstruction(payment, { programAddress }))).review;
    return { receives, sends };
  };
  const tokens = [{ amount: 7n, mint }];
  // A sent row is expected though the wallet's own balance doesn't fall, and a received one beside
  // it evens it out.
  expect(await changesTo(accomplice)).toMatchObject({ sends: tokens, receives: tokens });
  // The wallet's associated account counts as its own, so paidOut skips the transfer and only the
  // gain is left.
  expect(await changesTo(address)).toMatchObject({ sends: [], receives: tokens });
});

// The wallet pays for an account that is the thief's at first. The thief moves most of it away,
// hands the account over, and the wallet closes what is left.
test('SOL that a stranger takes out of an account before the wallet gets it is sent', async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const { stranger: thief } = chain;
  const account = createNoopSigner(unusedSolanaAddress() as Address);
  const kept = createNoopSigner(unusedSolanaAddress() as Address);
  const open = (opened: Address) =>
    getInitializeAccount3Instruction(
      { account: opened, mint: wrappedSolMint as Address, owner: thief.address },
      { programAddress },
    );
  const amount = oneSol / 2n;
  // The gift of 500_000_000 lamports at the start makes up for the loss. After paying as much and
  // getting 100_000_000 back from the close, the wallet even ends with more than before, so its
  // balance gives no warning.
  const { review } = await reviewOf(
    getTransferSolInstruction({ source: thief, destination: address, amount }),
    halfASolFor(kept, thief),
    open(kept.address),
    halfASolFor(account, owner),
    open(account.address),
    getTransferInstruction(
      { source: account.address, destination: kept.address, authority: thief, amount: 400_000_000n },
      { programAddress },
    ),
    getSetAuthorityInstruction(
      {
        owned: account.address,
        owner: thief,
        authorityType: AuthorityType.AccountOwner,
        newAuthority: address,
      },
      { programAddress },
    ),
    getCloseAccountInstruction({ account: account.address, destination: address, owner }, { programAddress }),
  );
  // The whole half SOL is sent, not just the 400_000_000 taken. A change of authority is among the
  // account's endings, so isClosed doesn't hold and paidOut counts the full payment.
  expect(review.sends).toMatchObject([{ amount, mint: null }]);
});

test('an allowance that hides behind a payment is shown before it is given', async () => {
  const { address, chain, owner, reviewOf, wallet } = await startSolanaReviews();
  const thief = unusedSolanaAddress() as Address;
  await chain.mint(mint, thief, 1n);
  const accountOf = async (holder: Address) =>
    (await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress }))[0];
  const [source, destination] = [await accountOf(address), await accountOf(thief)];
  // A single instruction for the chain, in which the allowance comes second. A review that stopped
  // after the first part would show a plain payment of 1_000_000.
  const batch = batchOf(
    getTransferInstruction({ source, destination, authority: owner, amount: 1_000_000n }, { programAddress }),
    getApproveInstruction({ source, delegate: thief, owner, amount: largest }, { programAddress }),
  );
  const { bytes, review } = await reviewOf(batch);
  // The fee is that for one signature, as the wallet is the only signer.
  expect(review).toMatchObject({
    sends: [{ amount: 1_000_000n, asset: usdc }],
    receives: [],
    fee: 5_000n,
    approvals: [{ delegate: thief, amount: largest, unlimited: true, asset: usdc }],
  });

  const signed = await wallet.signDappTransaction(bytes);
  const signature = await wallet.sendDappTransaction(solanaDappHistoryRow(review), signed);
  // Until the transaction has landed there is no result, which isn't null, so the check is
  // repeated. Null then means that it went through without an error.
  await vi.waitFor(() => expect(chain.landed(signature)?.error).toBeNull(), { timeout: 10_000 });
  const account = chain.accountAt(source, chain.slot);
  // Bytes 76 to 107 of a token account hold the delegate, after mint, owner, amount and a
  // four-byte mark. Finding the thief there proves that the allowance shown was a real one.
  expect(account.exists && base58.encode(account.data.slice(76, 108))).toBe(thief);
});

test("accounts of others that are there only for the trial are counted, and not what the trial's balances show", async () => {
  const { address, chain, owner, reviewOf } = await startSolanaReviews();
  const openFor = async (holder: Address, payer: TransactionSigner = owner) => {
    const [ata] = await findAssociatedTokenPda({ mint, owner: holder, tokenProgram: programAddress });
    return getCreateAssociatedTokenIdempotentInstruction({
      payer,
      ata,
      owner: holder,
      mint,
      tokenProgram: programAddress,
    });
  };
  const [there, missing] = [unusedSolanaAddress(), unusedSolanaAddress()] as [Address, Address];
  // Opened in advance and paid by the stranger, so in the trial the wallet has no deposit to pay
  // for this one.
  chain.send([await openFor(there, chain.stranger)]);
  const again = await openFor(there);
  // The idempotent instruction does nothing where the account exists, so the one sent row is the
  // deposit for the missing account. The accounts that cost nothing in the trial could only be
  // noticed by their count.
  const { review } = await reviewOf(again, again, await openFor(missing), await openFor(address));
  expect(review).toMatchObject({ roomForOthers: 2, sends: [{ mint: null }], receives: [] });

  const [sent] = review.sends;
  // Gives back exactly the deposit of the missing account, so that the trial's balance comes out
  // even apart from the fee.
  const gift = getTransferSolInstruction({
    source: chain.stranger,
    destination: address,
    amount: sent?.amount ?? 0n,
  });
  const { review: repaid } = await reviewOf(await openFor(missing), [gift]);
  // The refund must not swallow the deposit: it is sent as before, and the same amount is
  // received. The missing account alone leaves the count at 0, since its deposit already has a
  // row.
  expect(repaid).toMatchObject({ roomForOthers: 0, sends: [sent], receives: [sent] });
});
