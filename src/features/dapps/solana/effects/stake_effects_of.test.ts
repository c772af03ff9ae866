/*
 * Checks that the wallet refuses the stake instructions that would take a stake from it, by
 * comparing its verdict with what a practice chain accepts. `newStake` opens a stake on the shared
 * chain, the small builders make instructions for it, and the tests rearrange their accounts.
 * Effects are read from those accounts and bytes, then passed to `solanaRefusalOf` with the
 * wallet's address. The later tests need no chain: they use handmade bytes and the words of a
 * node.
 */
import { isDeepStrictEqual } from 'node:util';
import {
  type AccountMeta,
  type Address,
  appendTransactionMessageInstruction,
  compileTransaction,
  createAddressWithSeed,
  createNoopSigner,
  createTransactionMessage,
  type Instruction,
  type MaybeEncodedAccount,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import {
  getAuthorizeCheckedInstruction,
  getAuthorizeCheckedWithSeedInstruction,
  getAuthorizeInstruction,
  getAuthorizeWithSeedInstruction,
  getInitializeInstruction,
  getSetLockupCheckedInstruction,
  getSetLockupInstruction,
  getWithdrawInstruction,
  StakeAuthorize,
} from '@solana-program/stake';
import { getCreateAccountWithSeedInstruction } from '@solana-program/system';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { lamportsOf } from '../../../../../practice/solana/lamports';
import { nobody } from '../../../../../practice/solana/nobody';
import { SolanaChain } from '../../../../../practice/solana/solana_chain';
import { stakeProgram } from '../../../../../practice/solana/stake_state';
import { type WireTransaction, wireTransactionOf } from '../../../../../practice/solana/wire_transaction';
import { solanaRefusalOf } from '../solana_refusal_of';
import { solanaEffectsOf } from './solana_effects_of';
import { solanaInnerEffectsOf } from './solana_inner_effects_of';
import { clockAccount } from './stake_effects_of';

const other = unusedSolanaAddress() as Address;
/**
 * Role 0 is an account that is only read and doesn't sign.
 */
const readonly = (address: string) => ({ address: address as Address, role: 0 });
const [clock, extra] = [readonly(clockAccount), readonly(unusedSolanaAddress())];
const history = readonly('SysvarStakeHistory1111111111111111111111111');

const chain = new SolanaChain();
const wallet = chain.stranger;
/**
 * Must match the seed and program from which `newStake` derives its second owner, or the wallet
 * couldn't act for that owner.
 */
const seed = { authoritySeed: 'x', authorityOwner: stakeProgram };
const stakeAuthorize = StakeAuthorize.Withdrawer;
/**
 * `newStake` opens stakes with a lockup of zeros, which isn't in force, so the withdrawer may set
 * this one.
 */
const lockup = { unixTimestamp: 5n, epoch: 1n };
let stakes = 0;

/** The wallet's, or that of an address derived from it. */
async function newStake(isSeeded: boolean): Promise<Address> {
  // The same base, seed and program give the same address again, so the counter gives each stake a
  // seed of its own: `stake:1`, then `stake:2`.
  stakes += 1;
  const seeded = { seed: `stake:${stakes}`, programAddress: stakeProgram };
  const baseAddress = wallet.address;
  const stake = await createAddressWithSeed({ ...seeded, baseAddress });
  const derived = await createAddressWithSeed({ seed: 'x', programAddress: stakeProgram, baseAddress });
  // The owner becomes both staker and withdrawer. With a derived owner the wallet signs only as
  // the base of that address.
  const owner = isSeeded ? derived : baseAddress;
  chain.send([
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer: wallet,
      newAccount: stake,
      baseAccount: wallet,
      base: baseAddress,
      amount: 2_000_000_000n,
      space: 200,
    }),
    getInitializeInstruction({
      stake,
      arg0: { staker: owner, withdrawer: owner },
      arg1: { epoch: 0n, unixTimestamp: 0n, custodian: nobody },
    }),
  ]);
  return stake;
}

/** As the wallet would pay for it. */
function wireOf(instruction: Instruction): WireTransaction {
  const message = setTransactionMessageFeePayer(
    wallet.address,
    createTransactionMessage({ version: 'legacy' }),
  );
  // The blockhash comes from the chain's current slot, so it is recent. The block height isn't
  // written into the message, so zero will do.
  const lifetime = { blockhash: chain.blockhashAt(chain.slot), lastValidBlockHeight: 0n };
  return wireTransactionOf(
    compileTransaction(
      appendTransactionMessageInstruction(
        instruction,
        setTransactionMessageLifetimeUsingBlockhash(lifetime, message),
      ),
    ),
  );
}

const authorize = (stake: Address) =>
  getAuthorizeInstruction({ stake, authority: wallet, arg0: other, arg1: stakeAuthorize });
/**
 * Half of the 2,000,000,000 lamports that `newStake` puts in, so 1,000,000,000 stay behind.
 */
const withdraw = (stake: Address) =>
  getWithdrawInstruction({ stake, recipient: other, withdrawAuthority: wallet, args: 1_000_000_000n });
const lock = (stake: Address) =>
  getSetLockupInstruction({ ...lockup, stake, authority: wallet, custodian: other });
const lockChecked = (stake: Address) =>
  getSetLockupCheckedInstruction({ ...lockup, stake, authority: wallet });
const authorizeSeeded = (stake: Address) =>
  getAuthorizeWithSeedInstruction({
    ...seed,
    stake,
    base: wallet,
    newAuthorizedPubkey: other,
    stakeAuthorize,
  });
/**
 * The builder asks for a signer as the new authority. A noop signer fits that type but adds no
 * signature, which is enough here because only the data of this instruction is used.
 */
const authorizeChecked = (stake: Address) =>
  getAuthorizeCheckedInstruction({
    stake,
    authority: wallet,
    newAuthority: createNoopSigner(other),
    stakeAuthorize,
  });
const authorizeCheckedSeeded = (stake: Address) =>
  getAuthorizeCheckedWithSeedInstruction({
    ...seed,
    stake,
    base: wallet,
    newAuthority: createNoopSigner(other),
    stakeAuthorize,
  });

/**
 * Gets the accounts in the builder's order and returns them in the order to be sent. For `[stake,
 * clock, own]` the clock is pushed in between the two that the builder gave.
 */
type Places = (...accounts: readonly AccountMeta[]) => readonly (AccountMeta | undefined)[];

test.each<[string, (stake: Address) => Instruction, Places, string]>([
  ['a new authority', authorize, (stake, own) => [stake, own], 'handsOverStake'],
  ['one with another account behind', authorize, (stake, own) => [stake, own, extra], 'handsOverStake'],
  ['one of old', authorize, (stake, own) => [stake, clock, own], 'handsOverStake'],
  ['one signed far behind', authorize, (stake, own) => [stake, clock, clock, extra, own], 'handsOverStake'],
  ['one of a derived owner', authorizeSeeded, (stake, own) => [stake, own, clock], 'handsOverStake'],
  ['a withdrawal', withdraw, (stake, to, own) => [stake, to, own], 'withdrawsStake'],
  ['one of old', withdraw, (stake, to, own) => [stake, to, clock, history, own], 'withdrawsStake'],
  ['a lockup', lock, (stake, own) => [stake, own], 'handsOverStake'],
  ['one signed behind', lock, (stake, own) => [stake, extra, own], 'handsOverStake'],
  ['a checked one', lockChecked, (stake, own) => [stake, extra, own], 'handsOverStake'],
])('refuses %s, which the network takes', async (_, build, places, reason) => {
  // Only the row with the derived owner needs a stake that belongs to the derived address; the
  // builder itself is compared to find that row.
  const instruction = build(await newStake(build === authorizeSeeded));
  const accounts = places(...(instruction.accounts ?? [])).filter((account) => account !== undefined);
  chain.send([{ ...instruction, accounts }]);
  const data = Uint8Array.from(instruction.data ?? []);
  const effects = solanaEffectsOf(
    stakeProgram,
    accounts.map(({ address }) => address),
    data,
  );
  // There can be an effect for each account behind the stake, and one refusal among them is
  // enough. `[stake, clock, clock, extra, own]` gives four effects, of which only the last names
  // the wallet as authority.
  expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toContain(reason);
});

/** In all orders, with repetitions. */
function ordersOf<T>(things: readonly T[], length: number): readonly (readonly T[])[] {
  // Length 0 gives one empty order rather than none, as the step above needs something to extend.
  // Two things a and b at length 2 give aa, ab, ba and bb.
  return length === 0
    ? [[]]
    : ordersOf(things, length - 1).flatMap((order) => things.map((thing) => [...order, thing]));
}

const thefts = {
  authorize,
  authorizeSeeded,
  authorizeChecked,
  authorizeCheckedSeeded,
  withdraw,
  lock,
  lockChecked,
};

// Tries the data of each builder with many account lists, keeps the lists with which the simulated
// network really takes something from the wallet, and expects a refusal for each of those.
test.each(Object.entries(thefts))(
  'refuses “%s” in whatever order of accounts the network takes it',
  async (_, build) => {
    const stake = await newStake(false);
    // The builder's own accounts are dropped: the orders below replace them.
    const { data = new Uint8Array() } = build(stake);
    // Role 3 is an account that is written to and signs. Nobody holds a key for the extra one,
    // which is why the simulation must not check signatures.
    const signers = [wallet, createNoopSigner(extra.address)].map((signer) => ({
      ...signer,
      role: 3,
      signer,
    }));
    // Four accounts at lengths 2, 3 and 4 make 16 + 64 + 256 = 336 orders, with the stake put
    // before each.
    const orders = [2, 3, 4].flatMap((length) => ordersOf([...signers, clock, history], length));
    const taken = orders.flatMap((order) => {
      const accounts = [{ address: stake, role: 1 }, ...order];
      const wire = wireOf({ programAddress: stakeProgram, accounts, data });
      // The wallet pays the fee and so comes first among the message's accounts; `isPaid` relies
      // on that when it takes `after[0]` for the wallet.
      const { after, before, error } = chain.simulate(wire, { checksSignatures: false });
      const isSame = isDeepStrictEqual(stakeIn(after), stakeIn(before));
      // A stake that is paid out to the wallet is no theft.
      const isPaid =
        chain.balanceOf(wallet.address) < lamportsOf(after[0] ?? { exists: false, address: stake });
      // An order counts only if it succeeds, changes the stake and leaves the wallet no richer.
      // `flatMap` removes one level of lists, so the inner brackets keep the addresses of one
      // order together.
      return error || isSame || isPaid ? [] : [accounts.map(({ address }) => address)];
    });
    // An instruction without effects counts as allowed, since `every` is true for an empty list.
    // An order that the reader fails to recognise therefore fails the test.
    const isAllowed = (accounts: readonly Address[]) =>
      solanaEffectsOf(stakeProgram, accounts, Uint8Array.from(data)).every(
        (effect) => solanaRefusalOf(effect, wallet.address) === null,
      );
    // If the chain took none of the orders, the next check would pass without having tested
    // anything.
    expect(taken).not.toEqual([]);
    expect(taken.filter(isAllowed)).toEqual([]);

    function stakeIn(accounts: readonly MaybeEncodedAccount[]) {
      return accounts.find(({ address }) => address === stake);
    }
  },
);

/** By number, with the accounts behind the stake; then as nodes put it. */
test.each([
  [10, [wallet.address, other], 'authorizeChecked', { clockSysvar: wallet.address, authority: other }],
  [
    10,
    [clockAccount, wallet.address, other],
    'authorizeChecked',
    { authority: extra.address, newAuthority: other },
  ],
  [
    10,
    [clockAccount, extra.address, other, wallet.address],
    'authorize',
    { authority: extra.address, newAuthority: other },
  ],
  [
    11,
    [wallet.address, other, wallet.address],
    'authorizeCheckedWithSeed',
    { authorityBase: wallet.address, clockSysvar: other, newAuthorized: wallet.address },
  ],
  [
    11,
    [wallet.address, clockAccount, other],
    'authorizeWithSeed',
    { authorityBase: wallet.address, newAuthorized: other },
  ],
  [
    11,
    [other, clockAccount, other, wallet.address],
    'authorizeCheckedWithSeed',
    { authorityBase: other, newAuthorized: other, custodian: wallet.address },
  ],
  [12, [extra.address, wallet.address], 'setLockupChecked', { custodian: extra.address }],
])('refuses instruction %i with %o, also as “%s”', (number, accounts, type, info) => {
  // The row's info is spread last and may replace `newAuthority`. Where it doesn't, the words name
  // the wallet as the new authority, and the refusal must come all the same.
  const stakeAccount = unusedSolanaAddress();
  const parsed = { type, info: { stakeAccount, newAuthority: wallet.address, ...info } };
  // The four bytes are the instruction's number, lowest byte first, and are all that these kinds
  // read. For 10 with the clock, the wallet and `other` behind the stake, the clock comes second,
  // so the fourth account, `other`, is the new authority.
  for (const effects of [
    solanaEffectsOf(stakeProgram, [stakeAccount, ...accounts], Uint8Array.of(number, 0, 0, 0)),
    solanaInnerEffectsOf({ programId: stakeProgram, parsed }),
  ]) {
    expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toContain('handsOverStake');
  }
});

test('a withdrawal in the words of a node tells who allows it', () => {
  // Stake and destination are both `other`, so the wallet appears only where a case puts it.
  const reasonOf = (info: object) =>
    solanaInnerEffectsOf({
      programId: stakeProgram,
      parsed: { type: 'withdraw', info: { stakeAccount: other, destination: other, ...info } },
    }).map((effect) => solanaRefusalOf(effect, wallet.address));
  expect(reasonOf({ clockSysvar: clockAccount, withdrawAuthority: wallet.address })).toEqual([
    'withdrawsStake',
  ]);
  // The label can't be relied on: the wallet may stand where older instructions had the clock or
  // the stake history and still be the one who signs.
  expect(reasonOf({ clockSysvar: wallet.address, withdrawAuthority: other })).toEqual(['withdrawsStake']);
  expect(reasonOf({ clockSysvar: other, stakeHistorySysvar: wallet.address })).toEqual(['withdrawsStake']);
  expect(reasonOf({ withdrawAuthority: other, custodian: wallet.address })).toEqual(['withdrawsStake']);
  // The counterpart to the cases above: with the real clock and a foreign authority the wallet has
  // no part in it, so there is no reason to refuse.
  expect(reasonOf({ clockSysvar: clockAccount, withdrawAuthority: other })).toEqual([null]);
});

test('a stake that comes to the wallet is no reason to refuse', () => {
  const accounts = [other, clockAccount, extra.address, wallet.address];
  // The clock is second, so the fourth account, the wallet, is the new authority. The three
  // accounts behind the stake give three effects, hence three nulls.
  const effects = solanaEffectsOf(stakeProgram, accounts, Uint8Array.of(10, 0, 0, 0));
  expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toEqual([null, null, null]);
});
