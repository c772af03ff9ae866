import { type AccountMeta, type Address, createAddressWithSeed, type Instruction } from '@solana/kit';
import {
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
import { nobody } from '../../../../../practice/solana/nobody';
import { SolanaChain } from '../../../../../practice/solana/solana_chain';
import { stakeProgram } from '../../../../../practice/solana/stake_state';
import { solanaRefusalOf } from '../solana_refusal_of';
import { solanaEffectsOf } from './solana_effects_of';
import { solanaInnerEffectsOf } from './solana_inner_effects_of';
import { clockAccount } from './stake_effects_of';

const other = unusedSolanaAddress() as Address;
const readonly = (address: string) => ({ address: address as Address, role: 0 });
const [clock, extra] = [readonly(clockAccount), readonly(unusedSolanaAddress())];
const history = readonly('SysvarStakeHistory1111111111111111111111111');

const chain = new SolanaChain();
const wallet = chain.stranger;
const seed = { authoritySeed: 'x', authorityOwner: stakeProgram };
const stakeAuthorize = StakeAuthorize.Withdrawer;
const lockup = { unixTimestamp: 5n, epoch: 1n };
let stakes = 0;

/** The wallet's, or that of an address derived from it. */
async function newStake(isSeeded: boolean): Promise<Address> {
  stakes += 1;
  const seeded = { seed: `stake:${stakes}`, programAddress: stakeProgram };
  const baseAddress = wallet.address;
  const stake = await createAddressWithSeed({ ...seeded, baseAddress });
  const derived = await createAddressWithSeed({ seed: 'x', programAddress: stakeProgram, baseAddress });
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

const authorize = (stake: Address) =>
  getAuthorizeInstruction({ stake, authority: wallet, arg0: other, arg1: stakeAuthorize });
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
/** Its seed is nobody's: the stake is the wallet's own. */
const authorizeUnseeded = (stake: Address) => authorizeSeeded(stake);

type Places = (...accounts: readonly AccountMeta[]) => readonly (AccountMeta | undefined)[];

test.each<[string, (stake: Address) => Instruction, Places, string]>([
  ['a new authority', authorize, (stake, own) => [stake, own], 'handsOverStake'],
  ['one with another account behind', authorize, (stake, own) => [stake, own, extra], 'handsOverStake'],
  ['one of old', authorize, (stake, own) => [stake, clock, own], 'handsOverStake'],
  ['one signed far behind', authorize, (stake, own) => [stake, clock, clock, extra, own], 'handsOverStake'],
  ['one of a derived owner', authorizeSeeded, (stake, own) => [stake, own, clock], 'handsOverStake'],
  ['a seeded one signed behind', authorizeUnseeded, (stake, own) => [stake, extra, own], 'handsOverStake'],
  ['a withdrawal', withdraw, (stake, to, own) => [stake, to, own], 'withdrawsStake'],
  ['one of old', withdraw, (stake, to, own) => [stake, to, clock, history, own], 'withdrawsStake'],
  ['a lockup', lock, (stake, own) => [stake, own], 'handsOverStake'],
  ['one signed behind', lock, (stake, own) => [stake, extra, own], 'handsOverStake'],
  ['a checked one', lockChecked, (stake, own) => [stake, extra, own], 'handsOverStake'],
])('refuses %s, which the network takes', async (_, build, places, reason) => {
  const instruction = build(await newStake(build === authorizeSeeded));
  const accounts = places(...(instruction.accounts ?? [])).filter((account) => account !== undefined);
  chain.send([{ ...instruction, accounts }]);
  const data = Uint8Array.from(instruction.data ?? []);
  const effects = solanaEffectsOf(
    stakeProgram,
    accounts.map(({ address }) => address),
    data,
  );
  expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toContain(reason);
});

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
  const stakeAccount = unusedSolanaAddress();
  const parsed = { type, info: { stakeAccount, newAuthority: wallet.address, ...info } };
  for (const effects of [
    solanaEffectsOf(stakeProgram, [stakeAccount, ...accounts], Uint8Array.of(number, 0, 0, 0)),
    solanaInnerEffectsOf({ programId: stakeProgram, parsed }),
  ]) {
    expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toContain('handsOverStake');
  }
});

test('a withdrawal tells who allows it, also in the words of a node', () => {
  // A thief signs first. The network counts the wallet's signature behind it.
  const withdrawal = solanaEffectsOf(
    stakeProgram,
    [other, other, extra.address, wallet.address],
    Uint8Array.of(4, 0, 0, 0, ...Array(8).fill(1)),
  );
  expect(withdrawal.map((effect) => solanaRefusalOf(effect, wallet.address))).toEqual(['withdrawsStake']);
  const reasonOf = (info: object) =>
    solanaInnerEffectsOf({
      programId: stakeProgram,
      parsed: { type: 'withdraw', info: { stakeAccount: other, destination: other, ...info } },
    }).map((effect) => solanaRefusalOf(effect, wallet.address));
  expect(reasonOf({ clockSysvar: clockAccount, withdrawAuthority: wallet.address })).toEqual([
    'withdrawsStake',
  ]);
  expect(reasonOf({ clockSysvar: wallet.address, withdrawAuthority: other })).toEqual(['withdrawsStake']);
  expect(reasonOf({ clockSysvar: other, stakeHistorySysvar: wallet.address })).toEqual(['withdrawsStake']);
  expect(reasonOf({ withdrawAuthority: other, custodian: wallet.address })).toEqual(['withdrawsStake']);
  expect(reasonOf({ clockSysvar: clockAccount, withdrawAuthority: other })).toEqual([null]);
});

test('a stake that comes to the wallet is no reason to refuse', () => {
  const accounts = [other, clockAccount, extra.address, wallet.address];
  const effects = solanaEffectsOf(stakeProgram, accounts, Uint8Array.of(10, 0, 0, 0));
  expect(effects.map((effect) => solanaRefusalOf(effect, wallet.address))).toEqual([null, null, null]);
});
