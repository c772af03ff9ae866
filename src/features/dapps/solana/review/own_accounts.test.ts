import {
  type Address,
  createAddressWithSeed,
  createNoopSigner,
  type Instruction,
  type TransactionSigner,
} from '@solana/kit';
import {
  getCreateAccountInstruction,
  getCreateAccountWithSeedInstruction,
  getTransferSolInstruction,
} from '@solana-program/system';
import {
  AuthorityType,
  findAssociatedTokenPda,
  getCloseAccountInstruction,
  getInitializeAccount3Instruction,
  getSetAuthorityInstruction,
  getTransferInstruction,
} from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { tokenProgram, wrappedSolMint } from '#/core/wallet/solana/solana_programs';
import { oneSol, usdc } from '#/core/wallet/solana/testing/solana_world';
import { type ReviewedStep, startSolanaReviews } from '../../testing/solana_reviews';

const older = { programAddress: tokenProgram as Address };
const [dollars, wrapped] = [usdc.contract, wrappedSolMint] as [Address, Address];
const deposit = 2_039_280n;
const amount = oneSol / 2n;

/** A wallet, a thief, and two accounts whose keys the thief has. */
async function startThief() {
  const started = await startSolanaReviews();
  const { address, chain, owner } = started;
  const newKey = () => createNoopSigner(unusedSolanaAddress() as Address);
  const create = (newAccount: TransactionSigner, payer: TransactionSigner, lamports: bigint) =>
    getCreateAccountInstruction({ payer, newAccount, lamports, space: 165n, ...older });
  const open = (opened: Address, mint: Address, holder: Address) =>
    getInitializeAccount3Instruction({ account: opened, mint, owner: holder }, older);
  const close = (closed: Address, authority: TransactionSigner = owner) =>
    getCloseAccountInstruction({ account: closed, destination: authority.address, owner: authority }, older);
  const pay = (destination: Address, source: TransactionSigner = owner) =>
    getTransferSolInstruction({ source, destination, amount });
  const move = (source: Address, destination: Address, tokens: bigint) =>
    getTransferInstruction({ source, destination, authority: owner, amount: tokens }, older);
  const [savings] = await findAssociatedTokenPda({
    mint: dollars,
    owner: address,
    tokenProgram: older.programAddress,
  });
  /** What a program seems to give, so that the wallet's balance stays the same. */
  const gift = [pay(address, chain.stranger)];
  return {
    ...started,
    account: newKey(),
    another: newKey(),
    close,
    create,
    gift,
    move,
    open,
    pay,
    savings,
    thief: chain.stranger,
  };
}

type Theft = Awaited<ReturnType<typeof startThief>>;

test.each<readonly [string, (theft: Theft) => Promise<readonly ReviewedStep[]>, object]>([
  [
    "that is a stranger's, though the wallet may close it",
    async ({ address, chain, close, open, pay, thief }) => {
      const seeded = { seed: 'lent', ...older };
      const lent = await createAddressWithSeed({ ...seeded, baseAddress: thief.address });
      chain.send([
        getCreateAccountWithSeedInstruction({
          ...seeded,
          payer: thief,
          newAccount: lent,
          baseAccount: thief,
          base: thief.address,
          amount: deposit,
          space: 165,
        }),
        open(lent, wrapped, thief.address),
        getSetAuthorityInstruction(
          { owned: lent, owner: thief, authorityType: AuthorityType.CloseAccount, newAuthority: address },
          older,
        ),
      ] as readonly Instruction[]);
      return [pay(lent), close(lent)];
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
    'that a program opens for the wallet, this time, with a large deposit',
    async ({ account, address, create, open, owner }) => [
      create(account, owner, amount),
      [open(account.address, dollars, address)],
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
  const theft = await startThief();
  const { review } = await theft.reviewOf(...(await build(theft)));
  expect(review.sends).toMatchObject([sent]);
});
