/*
 * Builds transactions in which a thief and the wallet pass SOL and tokens through accounts that
 * change hands, and checks what the review makes of them. Each test starts from startThief, which
 * gives a fresh chain, the wallet's signer and short builders for instructions. A test first sends
 * what has to be on the chain already, then hands the remaining steps to reviewOf. A step that is
 * a list stands for calls that a program makes, a bare instruction for one of the page's own. The
 * tests look at sends, mayBringLess and approvals, or at the refusal that is thrown.
 */
import {
  AccountRole,
  type Address,
  createAddressWithSeed,
  createNoopSigner,
  type Instruction,
  type TransactionSigner,
} from '@solana/kit';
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
  getCloseAccountInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
  getInitializeAccount3Instruction,
  getInitializeMint2Instruction,
  getInitializeMintCloseAuthorityInstruction,
  getSetAuthorityInstruction,
  getSyncNativeInstruction,
  getTransferCheckedInstruction,
  getTransferInstruction,
  getWithdrawExcessLamportsInstruction,
} from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import {
  systemProgram,
  token2022Program,
  tokenProgram,
  wrappedSolMint,
} from '#/core/wallet/solana/solana_programs';
import { oneSol, usdc } from '#/core/wallet/solana/testing/solana_world';
import { type ReviewedStep, startSolanaReviews } from '../../testing/solana_reviews';
import { SolanaDappRefusal } from '../solana_dapp_refusal';
import { largestDeposit } from './account_setup_in';
import { wrappedSolMints } from './token_balance';

/**
 * The token builders come from the Token-2022 client, so they need this to address the older
 * program instead. For the builders that create accounts, the same field names the program that
 * will own the new account.
 */
const older = { programAddress: tokenProgram as Address };
const [dollars, wrapped] = [usdc.contract, wrappedSolMint] as [Address, Address];
/**
 * No token exists here until a test calls addToken with it.
 */
const shares = unusedSolanaAddress() as Address;
/**
 * Less than largestDeposit, so an account of the wallet's that keeps just this much adds no
 * payment of its own.
 */
const deposit = 2_039_280n;
/**
 * Half a SOL, 500,000,000 lamports, is far above largestDeposit. Even where 2,700,000 of it count
 * as setup, 497,300,000 are left to be shown as sent.
 */
const amount = oneSol / 2n;

/** A wallet, a thief, and two accounts whose keys the thief has. */
async function startThief() {
  const started = await startSolanaReviews();
  const { address, chain, owner } = started;
  // A signer that adds no signature is enough here: the builders want one for a new account, and
  // the review needs just its address.
  const newKey = () => createNoopSigner(unusedSolanaAddress() as Address);
  // Makes an account of 165 bytes that belongs to the older token program, but has neither mint
  // nor holder yet. It takes open to give it both, and steps between the two can still pay into
  // it.
  const create = (newAccount: TransactionSigner, payer: TransactionSigner, lamports: bigint) =>
    getCreateAccountInstruction({ payer, newAccount, lamports, space: 165n, ...older });
  // The holder stands in the data of this instruction, not among its accounts, and doesn't have to
  // sign. So a thief can open an account for the wallet, or the wallet can pay for one of the
  // thief's.
  const open = (opened: Address, mint: Address, holder: Address) =>
    getInitializeAccount3Instruction({ account: opened, mint, owner: holder }, older);
  // Whoever signs for the closing also gets the SOL in the account. Without a second argument that
  // is the wallet.
  const close = (closed: Address, authority: TransactionSigner = owner) =>
    getCloseAccountInstruction({ account: closed, destination: authority.address, owner: authority }, older);
  const pay = (destination: Address, source: TransactionSigner = owner) =>
    getTransferSolInstruction({ source, destination, amount });
  // A plain transfer names no mint. The review has to learn the token from the accounts, which
  // several cases below make hard by closing or reopening them.
  const move = (source: Address, destination: Address, tokens: bigint) =>
    getTransferInstruction({ source, destination, authority: owner, amount: tokens }, older);
  // The address follows from the wallet, the mint and the token program, so it can't hold another
  // mint's tokens later. Cases use it where the token has to be beyond doubt.
  const [savings] = await findAssociatedTokenPda({
    mint: dollars,
    owner: address,
    tokenProgram: older.programAddress,
  });
  // Seed and program both go into the address, so the same values have to be used for deriving it
  // and for creating the account.
  const seeded = { seed: 'lent', ...older };
  // Derived from the thief's address, so no separate key has to sign for it, and the same account
  // can be created again after it is closed, with another mint if he likes.
  const lent = await createAddressWithSeed({ ...seeded, baseAddress: chain.stranger.address });
  /** An account of the thief's, which he can open again once it is closed. */
  const openLent = (mint: Address) =>
    [
      getCreateAccountWithSeedInstruction({
        ...seeded,
        payer: chain.stranger,
        newAccount: lent,
        baseAccount: chain.stranger,
        base: chain.stranger.address,
        amount: deposit,
        space: 165,
      }),
      open(lent, mint, chain.stranger.address),
    ] as readonly Instruction[];
  // The thief signs, and the wallet gets the right. By default that is ownership of the account;
  // with CloseAccount the thief keeps the tokens and the wallet may just close it.
  const handOver = (owned: Address, authorityType = AuthorityType.AccountOwner) =>
    getSetAuthorityInstruction({ owned, owner: chain.stranger, authorityType, newAuthority: address }, older);
  /** What a program seems to give, so that the wallet's balance stays the same. */
  const gift = [pay(address, chain.stranger)];
  // Nothing has been sent to the chain yet, so lent, account and another are mere addresses until
  // a test opens them.
  return {
    ...started,
    account: newKey(),
    another: newKey(),
    close,
    create,
    gift,
    handOver,
    lent,
    move,
    open,
    openLent,
    pay,
    savings,
    thief: chain.stranger,
  };
}

/**
 * Derived from the function, so that the cases below can pick any of its builders and accounts by
 * name.
 */
type Theft = Awaited<ReturnType<typeof startThief>>;

// Each case gives the end of a sentence, the steps, and the single payment that the review must
// show. SOL has a null mint there, also when it travels as wrapped tokens. The cases differ in who
// holds the account at which moment, and in whether the page or a program opens it, since a
// program can do otherwise next time.
test.each<readonly [string, (theft: Theft) => Promise<readonly ReviewedStep[]>, object]>([
  [
    "that is a stranger's, though the wallet may close it",
    async ({ chain, close, handOver, lent, openLent, pay }) => {
      // The thief stays the holder, and the wallet gets no more than the right to close. In the
      // reviewed steps the SOL goes in and comes straight back, yet it has to count as sent.
      chain.send([...openLent(wrapped), handOver(lent, AuthorityType.CloseAccount)]);
      return [pay(lent), close(lent)];
    },
    { amount, mint: null },
  ],
  [
    "that follows from the wallet, and has been a thief's since it was handed over",
    async ({ address, chain, close, gift, handOver, lent, openLent, pay, thief }) => {
      // This account serves twice: its state is copied below, and it is where the thief takes the
      // wrapped SOL to.
      chain.send([...openLent(wrapped), handOver(lent, AuthorityType.CloseAccount)]);
      // The wallet's own associated address for wrapped SOL, which by its derivation looks like
      // the wallet's account.
      const [ata] = await findAssociatedTokenPda({
        mint: wrapped,
        owner: address,
        tokenProgram: older.programAddress,
      });
      const account = chain.accountAt(lent, chain.slot);
      if (account.exists) {
        // Places the thief's account at that address. The wallet can close it, but the tokens in
        // it are the thief's, so the address alone doesn't tell who holds it.
        chain.setAccount({ ...account, address: ata });
      }
      // Signed by the thief, who can do this because he is the holder of the copied account.
      const take = { source: ata, destination: lent, authority: thief, amount };
      // The order matters: the payment adds bare SOL, the sync turns it into a token amount, and
      // only then can the thief move it out. The wallet closes what is left, and the gift evens
      // out its balance.
      return [
        gift,
        pay(ata),
        getSyncNativeInstruction({ account: ata }, older),
        getTransferInstruction(take, older),
        close(ata),
      ];
    },
    { amount, mint: null },
  ],
  [
    'that a program opens for the wallet, this time',
    async ({ account, address, create, move, open, savings, thief }) => [
      [create(account, thief, deposit), open(account.address, dollars, address)],
      move(savings, account.address, 5_000_000n),
    ],
    { amount: 5_000_000n, mint: dollars },
  ],
  [
    'that a program has in hand before it is opened',
    async ({ account, address, close, create, open, owner, pay, thief }) => [
      create(account, owner, amount),
      [pay(account.address, thief)],
      open(account.address, wrapped, address),
      close(account.address),
    ],
    { amount, mint: null },
  ],
  [
    'that is gone at the end, as is the one that it came from',
    async ({ account, address, another, close, create, gift, move, open, owner, thief }) => [
      gift,
      create(account, owner, amount + deposit),
      open(account.address, wrapped, address),
      create(another, thief, deposit),
      open(another.address, wrapped, thief.address),
      move(account.address, another.address, amount),
      close(another.address, thief),
      close(account.address),
    ],
    { amount, mint: null },
  ],
  [
    'that is gone at the end, as is the one that a pool paid to',
    async ({ account, address, chain, close, create, move, open, owner, thief }) => {
      // The mint has to be known to the chain before any of it can be given out.
      chain.addToken(shares, { decimals: 6 });
      await chain.mint(shares, thief.address, 7n);
      const token = { mint: shares, tokenProgram: older.programAddress };
      // The thief's associated account plays the pool, which starts with the 7 shares that were
      // just minted.
      const [pool] = await findAssociatedTokenPda({ ...token, owner: thief.address });
      const [ata] = await findAssociatedTokenPda({ ...token, owner: address });
      const take = { authority: thief, amount: 7n };
      // The pool goes from 7 to 0 and back to 7, while the wallet's account and the thief's both
      // go from 0 to 7 to 0 and are closed. No balance at the end tells of the transfer, so the 7
      // must be found in the steps themselves.
      return [
        getCreateAssociatedTokenIdempotentInstruction({ ...token, payer: owner, ata, owner: address }),
        [getTransferInstruction({ ...take, source: pool, destination: ata }, older)],
        create(account, thief, deposit),
        open(account.address, shares, thief.address),
        move(ata, account.address, 7n),
        getTransferInstruction({ ...take, source: account.address, destination: pool }, older),
        close(account.address, thief),
        close(ata),
      ];
    },
    { amount: 7n, mint: shares },
  ],
  [
    'that a program opens for the wallet, this time, with a large deposit',
    async ({ account, address, create, open, owner }) => [
      create(account, owner, amount),
      [open(account.address, dollars, address)],
    ],
    { amount, mint: null },
  ],
  [
    "that the program of a token's maker can use before the wallet gets it",
    async ({ account, chain, create, handOver, open, owner, thief }) => {
      const newer = token2022Program as Address;
      // The second of the wrapped SOL mints, used with Token-2022 here, while the account at stake
      // belongs to the older program.
      const mint = wrappedSolMints[1] as Address;
      const [ata] = await findAssociatedTokenPda({ mint, owner: thief.address, tokenProgram: newer });
      // The thief's account for this mint has to be there beforehand, since the transfer below
      // uses it as both source and destination.
      chain.send([
        getCreateAssociatedTokenIdempotentInstruction({ payer: thief, ata, owner: thief.address, mint }),
      ]);
      // Moves zero tokens from an account to itself. It matters just for the account that is added
      // to its list.
      const transfer = getTransferCheckedInstruction({
        source: ata,
        mint,
        destination: ata,
        authority: thief,
        amount: 0n,
        decimals: 9,
      });
      // The new account rides along as writable, after the thief has opened it and before he hands
      // it over. So the wallet's payment lies within reach of another program in between.
      const handedOn = { address: account.address, role: AccountRole.WRITABLE };
      return [
        create(account, owner, amount),
        open(account.address, dollars, thief.address),
        { ...transfer, accounts: [...transfer.accounts, handedOn] },
        handOver(account.address),
      ];
    },
    { amount, mint: null },
  ],
  [
    'that a program has it pay for and opens for it, this time',
    async ({ account, address, create, open, owner }) => [
      [create(account, owner, amount), open(account.address, dollars, address)],
    ],
    { amount, mint: null },
  ],
  [
    'that its first owner empties before the wallet gets it',
    async ({ account, address, create, gift, open, pay, thief }) => [
      gift,
      pay(account.address),
      pay(thief.address, account),
      create(account, thief, deposit),
      open(account.address, wrapped, address),
    ],
    { amount, mint: null },
  ],
  [
    'that its first owner empties while it is no token account yet',
    async ({ account, address, create, gift, open, owner, pay, thief }) => [
      gift,
      getCreateAccountInstruction({
        payer: owner,
        newAccount: account,
        lamports: amount,
        space: 0n,
        programAddress: systemProgram as Address,
      }),
      pay(thief.address, account),
      create(account, thief, deposit),
      open(account.address, dollars, address),
    ],
    { amount, mint: null },
  ],
  [
    'that its first owner closes, and opens anew for the wallet',
    async ({ account, address, close, create, gift, open, owner, thief }) => [
      gift,
      create(account, owner, amount),
      open(account.address, dollars, thief.address),
      close(account.address, thief),
      create(account, thief, deposit),
      open(account.address, dollars, address),
    ],
    { amount, mint: null },
  ],
  [
    'that its first owner leaves nothing but a deposit in',
    async ({ account, create, gift, handOver, open, owner, thief }) => [
      gift,
      create(account, owner, amount),
      open(account.address, dollars, thief.address),
      getWithdrawExcessLamportsInstruction(
        { source: account.address, destination: thief.address, authority: thief },
        older,
      ),
      handOver(account.address),
    ],
    { amount, mint: null },
  ],
  [
    'that is its own, and that a stranger can freeze',
    async ({ account, address, create, gift, open, owner }) => [
      gift,
      create(account, owner, amount),
      open(account.address, dollars, address),
    ],
    { amount: amount - largestDeposit, mint: null },
  ],
  [
    'that the wallet has closed before',
    async ({ account, address, close, create, gift, open, owner, pay }) => [
      gift,
      create(account, owner, deposit),
      open(account.address, wrapped, address),
      close(account.address),
      pay(account.address),
    ],
    { amount, mint: null },
  ],
])('what goes to an account %s is sent', async (_, build, sent) => {
  // A new chain for each case, as many of them change it.
  const theft = await startThief();
  // The steps are built before reviewOf is called, so what a case sends to the chain is in place
  // when the review reads it.
  const { review } = await theft.reviewOf(...(await build(theft)));
  // The list must have exactly one entry: a second payment would fail the case as well as a
  // missing one.
  expect(review.sends).toMatchObject([sent]);
});

// Here the question is what the wallet gets. The first case adds no steps and shows that a signed
// sale into the wallet's associated account raises no warning; each of the others adds one source
// of income that can shrink before the transaction lands.
test.each<readonly [string, (theft: Theft) => Promise<readonly ReviewedStep[]>, boolean]>([
  ['tokens that a stranger signs away', async () => [], false],
  [
    'what is in an account when its owner closes it',
    async ({ address, lent, thief }) => [
      getCloseAccountInstruction({ account: lent, destination: address, owner: thief }, older),
    ],
    true,
  ],
  [
    'the same by way of an account that is gone at the end',
    async ({ account, address, close, create, lent, open, owner, thief }) => [
      create(account, owner, deposit),
      open(account.address, wrapped, address),
      getCloseAccountInstruction({ account: lent, destination: account.address, owner: thief }, older),
      close(account.address),
    ],
    true,
  ],
  [
    "what is in a stranger's account when the wallet closes it",
    async ({ chain, close, handOver, lent }) => {
      // The thief remains the holder, so he can still take out what is in there before the wallet
      // closes it.
      chain.send([handOver(lent, AuthorityType.CloseAccount)]);
      return [close(lent)];
    },
    true,
  ],
  ['what is in an account when it is handed over', async ({ handOver, lent }) => [handOver(lent)], true],
  [
    'what is in an account before it is opened',
    async ({ account, address, chain, open, pay, thief }) => {
      // SOL that is there before the transaction makes the account no new one, so mayBringLess
      // can't take its content for granted.
      chain.send([pay(account.address, thief)]);
      // Allocate and assign take the place of create, which fails for an address that has SOL
      // already.
      return [
        getAllocateInstruction({ newAccount: account, space: 165n }),
        getAssignInstruction({ account, ...older }),
        open(account.address, wrapped, address),
      ];
    },
    true,
  ],
  [
    'what is in an account before it is opened, and closed at once',
    async ({ account, address, chain, close, open, pay, thief }) => {
      // The same start as in the case above, but the account is closed at the end. No balance of
      // it remains afterwards, so the warning has to come from the closing, whose SOL goes to the
      // wallet.
      chain.send([pay(account.address, thief)]);
      return [
        getAllocateInstruction({ newAccount: account, space: 165n }),
        getAssignInstruction({ account, ...older }),
        open(account.address, wrapped, address),
        close(account.address),
      ];
    },
    true,
  ],
  [
    'what comes into an account that can be closed and opened anew',
    async ({ chain, handOver, lent, pay, thief }) => {
      // The wallet is the holder before the review starts, so the account counts as one that it
      // had, not as one that it gets.
      chain.send([handOver(lent)]);
      // The sync raises the token amount, which is what is compared with the amount before. The
      // account has a seeded address, not an associated one, so its being the wallet's now doesn't
      // settle whose it is later.
      return [pay(lent, thief), getSyncNativeInstruction({ account: lent }, older)];
    },
    true,
  ],
  [
    'what a program may pay',
    async ({ savings }) => [
      {
        programAddress: 'Ed25519SigVerify111111111111111111111111111' as Address,
        accounts: [{ address: savings, role: AccountRole.WRITABLE }],
        data: new Uint8Array(2),
      },
    ],
    true,
  ],
])('whoever pays for %s reads whether it can be less by then', async (_, build, isLess) => {
  const theft = await startThief();
  const { chain, openLent, pay, reviewOf, savings, thief } = theft;
  // Has to come before the case is built, because several cases hand over an account that must
  // exist by then.
  chain.send(openLent(wrapped));
  // These 7 units are what the thief sells below.
  await chain.mint(dollars, thief.address, 7n);
  const [shop] = await findAssociatedTokenPda({
    mint: dollars,
    owner: thief.address,
    tokenProgram: older.programAddress,
  });
  // The thief signs away a fixed amount into savings, so this part of the deal can't turn out
  // smaller.
  const sold = { source: shop, destination: savings, authority: thief, amount: 7n };
  // Awaited on its own, so that the case's changes to the chain come before the review.
  const steps = await build(theft);
  // The wallet pays first and gets its 7 units next; the steps of the case follow, so each row has
  // the same deal in it.
  const { review } = await reviewOf(pay(thief.address), getTransferInstruction(sold, older), ...steps);
  // The payment is the same in each row, and no row may report an unknown program, so mayBringLess
  // alone tells them apart.
  expect(review).toMatchObject({ sends: [{ amount }], usesUnknownProgram: false, mayBringLess: isLess });
});

// In both rows 7 dollar units pass through lent, which is the wallet's for a moment and gone at
// the end. The rows differ in whether the chain knows lent from before, with another mint.
test.each([
  ['nothing is known', false],
  ['only other tokens are known', true],
])('tokens that pass through accounts of which %s are not signed for', async (_, isReused) => {
  const { another, chain, close, create, handOver, lent, move, open, openLent, reviewOf, thief } =
    await startThief();
  // Gives lent a past with shares. Naming the token by that state would be wrong, as the account
  // is opened for dollars later on.
  if (isReused) {
    chain.addToken(shares, { decimals: 6 });
    chain.send(openLent(shares));
  }
  await chain.mint(dollars, thief.address, 7n);
  const [pool] = await findAssociatedTokenPda({
    mint: dollars,
    owner: thief.address,
    tokenProgram: older.programAddress,
  });
  const take = { authority: thief, amount: 7n };
  // A reused account has to be closed before it can be opened with another mint. After that the 7
  // go from the pool to lent, on to the thief's account and back to the pool, and both accounts in
  // between are closed.
  const reviewing = reviewOf(
    ...(isReused ? [close(lent, thief)] : []),
    ...openLent(dollars),
    handOver(lent),
    [getTransferInstruction({ ...take, source: pool, destination: lent }, older)],
    create(another, thief, deposit),
    open(another.address, dollars, thief.address),
    move(lent, another.address, 7n),
    getTransferInstruction({ ...take, source: another.address, destination: pool }, older),
    close(another.address, thief),
    close(lent),
  );
  // The refusal names lent, the source of the plain transfer whose mint can't be told.
  await expect(reviewing).rejects.toThrow(new SolanaDappRefusal('malformed', lent));
});

// The same 7 shares are sent three times: once refused, then accepted because the instruction
// names the mint, then accepted because the destination can't hold any other.
test('tokens are named only where no other ones can be by the time that it counts', async () => {
  const { address, another, chain, lent, move, openLent, owner, reviewOf, thief } = await startThief();
  chain.addToken(shares, { decimals: 6 });
  chain.send(openLent(shares));
  const account = chain.accountAt(lent, chain.slot);
  if (account.exists) {
    // A copy of the state of lent makes a second account for shares, at an address that isn't an
    // associated one either.
    chain.setAccount({ ...account, address: another.address });
  }
  const token = { mint: shares, tokenProgram: older.programAddress };
  const [ata] = await findAssociatedTokenPda({ ...token, owner: thief.address });
  await chain.mint(shares, thief.address, 7n);
  // The thief fills lent and lets the wallet spend those 7 as a delegate. The wallet can sign the
  // transfers below though the account isn't its own.
  chain.send([
    getTransferInstruction({ source: ata, destination: lent, authority: thief, amount: 7n }, older),
    getApproveInstruction({ source: lent, delegate: address, owner: thief, amount: 7n }, older),
  ]);
  const sent = { sends: [{ amount: 7n, mint: shares }] };
  // Both can be closed, and the wallet can have signed already for dollars of its own to go there.
  await expect(reviewOf(move(lent, another.address, 7n))).rejects.toThrow(
    new SolanaDappRefusal('malformed', lent),
  );
  // A checked transfer carries mint and decimals, and the token program fails it when the accounts
  // hold anything else. That fixes the token whatever happens to the accounts before.
  const checked = getTransferCheckedInstruction(
    { source: lent, mint: shares, destination: another.address, authority: owner, amount: 7n, decimals: 6 },
    older,
  );
  expect((await reviewOf(checked)).review).toMatchObject(sent);
  // A plain transfer again, but to the thief's associated account, whose address is bound to
  // shares.
  expect((await reviewOf(move(lent, ata, 7n))).review).toMatchObject(sent);
});

test('an allowance names its token, also in a new account, and is refused where that can be another one by then', async () => {
  const {
    account,
    address,
    another,
    chain,
    close,
    create,
    handOver,
    lent,
    move,
    open,
    openLent,
    owner,
    reviewOf,
    savings,
    thief,
  } = await startThief();
  chain.addToken(shares, { decimals: 6 });
  // The wallet holds lent by the time of the review, but its seeded address can be closed and
  // opened for another mint.
  chain.send([...openLent(shares), handOver(lent)]);
  // A plain approval names no mint, like the plain transfers above, so approvalsIn has to find it
  // through the source account.
  const allow = (source: Address) =>
    getApproveInstruction({ source, delegate: thief.address, owner, amount: 7n }, older);
  // Three sources whose token can be told: an account that the page opens for dollars in the same
  // transaction, the associated savings, and one for wrapped SOL that is closed again, so no final
  // balance shows it.
  const { review } = await reviewOf(
    create(account, owner, deposit),
    open(account.address, dollars, address),
    move(savings, account.address, 7n),
    allow(account.address),
    allow(savings),
    create(another, owner, deposit),
    open(another.address, wrapped, address),
    allow(another.address),
    close(another.address),
  );
  const dollarsAllowed = { mint: dollars, decimals: 6 };
  // Approvals keep the order of the steps. The third gets its mint and its 9 decimals although its
  // account is gone.
  expect(review.approvals).toMatchObject([dollarsAllowed, dollarsAllowed, { mint: wrapped, decimals: 9 }]);
  // No mint can be found for lent, and the approval is the page's own step, so approvalsIn refuses
  // instead of showing a row without a token.
  await expect(reviewOf(allow(lent))).rejects.toThrow(new SolanaDappRefusal('malformed', lent));
});

// One address has two lives in a single transaction: first as a new token, then as the wallet's
// account for dollars. Giving away its authority must be judged by the second, whoever closed the
// first.
test.each([
  ['the page', false],
  ['a program', true],
])('an account is not handed over where %s has closed a new token before', async (_, isCalled) => {
  const { account, address, chain, create, open, owner, reviewOf, thief } = await startThief();
  const newer = token2022Program as Address;
  const mint = account.address;
  const space = 202n;
  // No program is given, so this goes to Token-2022, the one that the token is made under.
  const closing = getCloseAccountInstruction({ account: mint, destination: thief.address, owner: thief });
  await chain.mint(dollars, thief.address, 7n);
  const [pool] = await findAssociatedTokenPda({
    mint: dollars,
    owner: thief.address,
    tokenProgram: older.programAddress,
  });
  // The close authority has to be set up before the mint itself is, or the mint could not be
  // closed later. Closing it frees the address, which is then created anew under the older program
  // and opened for the wallet, paid with 7 units, and signed over to the thief.
  const reviewing = reviewOf(
    getCreateAccountInstruction({
      payer: thief,
      newAccount: account,
      lamports: chain.rentFor(Number(space)),
      space,
      programAddress: newer,
    }),
    getInitializeMintCloseAuthorityInstruction({ mint, closeAuthority: thief.address }),
    getInitializeMint2Instruction({ mint, decimals: 0, mintAuthority: thief.address }),
    isCalled ? [closing] : closing,
    create(account, thief, deposit),
    open(mint, dollars, address),
    // A lender pays out what the wallet has there, which no balance tells.
    [getTransferInstruction({ source: pool, destination: mint, authority: thief, amount: 7n }, older)],
    getSetAuthorityInstruction(
      { owned: mint, owner, authorityType: AuthorityType.AccountOwner, newAuthority: thief.address },
      older,
    ),
  );
  // A plain string has to occur in the message, so this checks the kind of refusal and leaves the
  // account open.
  await expect(reviewing).rejects.toThrow('handsOverAuthority');
});
