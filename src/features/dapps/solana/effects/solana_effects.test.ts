import { base58 } from '@scure/base';
import { type Address, createNoopSigner, type Instruction } from '@solana/kit';
import {
  getAllocateInstruction,
  getAllocateWithSeedInstruction,
  getAssignInstruction,
  getAssignWithSeedInstruction,
  getCreateAccountAllowPrefundInstruction,
  getCreateAccountInstruction,
  getCreateAccountWithSeedInstruction,
  getTransferSolWithSeedInstruction,
  getUpgradeNonceAccountInstruction,
} from '@solana-program/system';
import {
  AuthorityType,
  ExtensionType,
  findAssociatedTokenPda,
  getApproveCheckedInstruction,
  getApproveInstruction,
  getCloseAccountInstruction,
  getReallocateInstruction,
  getSetAuthorityInstruction,
  getUnwrapLamportsInstruction,
  getUpdateTokenGroupUpdateAuthorityInstruction,
  getUpdateTokenMetadataUpdateAuthorityInstruction,
  getWithdrawExcessLamportsInstruction,
  getWithdrawWithheldTokensFromAccountsInstruction,
  getWithdrawWithheldTokensFromMintInstruction,
} from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import {
  lookupTableProgram,
  stakeProgram,
  systemProgram,
  token2022Program,
  tokenProgram,
} from '#/core/wallet/solana/solana_programs';
import { solanaRefusalOf } from '../solana_refusal_of';
import type { SolanaEffect } from './solana_effect';
import { solanaEffectsOf, upgradeableLoaderProgram } from './solana_effects_of';
import { solanaInnerEffectsOf } from './solana_inner_effects_of';
import { voteProgram } from './vote_effects_of';

const [wallet, other, account, mint, program] = Array.from(
  { length: 5 },
  () => unusedSolanaAddress() as Address,
) as [Address, Address, Address, Address, Address];
const signer = createNoopSigner(wallet);
const seeded = { base: wallet, seed: 'a seed', programAddress: program };

function instructionFor(
  programAddress: string,
  data: readonly number[],
  ...accounts: readonly Address[]
): Instruction {
  return {
    programAddress: programAddress as Address,
    accounts: accounts.map((address) => ({ address, role: 1 })),
    data: Uint8Array.from(data),
  };
}

function loaderInstruction(number: number, ...accounts: readonly Address[]): Instruction {
  return instructionFor(upgradeableLoaderProgram, [number, 0, 0, 0], ...accounts);
}

const created = { kind: 'createAccount', source: wallet, newAccount: account, lamports: 7n, owner: program };
const createdInfo = { source: wallet, newAccount: account, lamports: 7, owner: program };
const handedOver = { kind: 'setAuthority', account, authority: wallet, newAuthority: other };
const approval = { kind: 'approve', source: account, delegate: other, owner: wallet, amount: 9n };
const approvalInfo = { source: account, delegate: other, owner: wallet };

/** An instruction, how a node writes it, what it does, and why the wallet refuses it. */
const cases: readonly (readonly [Instruction, string, object, object, string | null])[] = [
  [
    getCreateAccountInstruction({
      payer: signer,
      newAccount: createNoopSigner(account),
      lamports: 7n,
      space: 1n,
      programAddress: program,
    }),
    'createAccount',
    createdInfo,
    created,
    null,
  ],
  [
    getCreateAccountWithSeedInstruction({
      ...seeded,
      payer: signer,
      newAccount: account,
      amount: 7n,
      space: 1n,
    }),
    'createAccountWithSeed',
    createdInfo,
    created,
    null,
  ],
  [
    getCreateAccountAllowPrefundInstruction({ newAccount: signer, space: 0n, programAddress: program }),
    'createAccountAllowPrefund',
    { newAccount: wallet, lamports: 0, owner: program },
    { kind: 'createAccount', source: wallet, newAccount: wallet, lamports: 0n, owner: program },
    'takesAccount',
  ],
  [
    getCreateAccountAllowPrefundInstruction({
      newAccount: signer,
      space: 1n,
      programAddress: systemProgram as Address,
    }),
    'createAccountAllowPrefund',
    { newAccount: wallet, lamports: 0, owner: systemProgram },
    { kind: 'createAccount', source: wallet, newAccount: wallet, lamports: 0n, owner: systemProgram },
    'takesAccount',
  ],
  [
    getAssignInstruction({ account: signer, programAddress: program }),
    'assign',
    { account: wallet, owner: program },
    { kind: 'assign', account: wallet, owner: program },
    'takesAccount',
  ],
  [
    getAssignWithSeedInstruction({ ...seeded, account: wallet, baseAccount: signer }),
    'assignWithSeed',
    { account: wallet, owner: program },
    { kind: 'assign', account: wallet, owner: program },
    'takesAccount',
  ],
  [
    getAllocateInstruction({ newAccount: signer, space: 3n }),
    'allocate',
    { account: wallet, space: 3 },
    { kind: 'allocate', account: wallet, space: 3n },
    'takesAccount',
  ],
  [
    getAllocateWithSeedInstruction({ ...seeded, newAccount: wallet, baseAccount: signer, space: 3n }),
    'allocateWithSeed',
    { account: wallet, space: 3 },
    { kind: 'allocate', account: wallet, space: 3n },
    'takesAccount',
  ],
  [
    getTransferSolWithSeedInstruction({
      source: account,
      baseAccount: signer,
      destination: other,
      amount: 7n,
      fromSeed: 'a seed',
      fromOwner: program,
    }),
    'transferWithSeed',
    { source: account, sourceBase: wallet, destination: other, lamports: 7 },
    { kind: 'transfer', authority: wallet, destination: other, lamports: 7n },
    null,
  ],
  [
    getUpgradeNonceAccountInstruction({ nonceAccount: account }),
    'upgradeNonce',
    { nonceAccount: account },
    { kind: 'nonce' },
    'durableNonce',
  ],
  [
    getApproveInstruction({ source: account, delegate: other, owner: signer, amount: 9n }),
    'approve',
    { ...approvalInfo, amount: '9' },
    { ...approval, mint: null, decimals: null },
    null,
  ],
  [
    getApproveCheckedInstruction({
      source: account,
      mint,
      delegate: other,
      owner: signer,
      amount: 9n,
      decimals: 6,
    }),
    'approveChecked',
    { ...approvalInfo, mint, tokenAmount: { amount: '9', decimals: 6 } },
    { ...approval, mint, decimals: 6 },
    null,
  ],
  [
    getSetAuthorityInstruction({
      owned: account,
      owner: signer,
      authorityType: AuthorityType.CloseAccount,
      newAuthority: other,
    }),
    'setAuthority',
    { account, authority: wallet, newAuthority: other },
    handedOver,
    'handsOverAuthority',
  ],
  [
    getUpdateTokenMetadataUpdateAuthorityInstruction({
      metadata: account,
      updateAuthority: signer,
      newUpdateAuthority: other,
    }),
    'updateTokenMetadataAuthority',
    { metadata: account, updateAuthority: wallet, newAuthority: other },
    handedOver,
    'handsOverAuthority',
  ],
  [
    getUpdateTokenGroupUpdateAuthorityInstruction({
      group: account,
      updateAuthority: signer,
      newUpdateAuthority: null,
    }),
    'updateTokenGroupAuthority',
    { group: account, updateAuthority: wallet, newAuthority: null },
    { ...handedOver, newAuthority: null },
    null,
  ],
  [
    getCloseAccountInstruction({ account, destination: other, owner: signer }),
    'closeAccount',
    { account, destination: other, owner: wallet },
    { kind: 'close', account, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    getWithdrawExcessLamportsInstruction({
      source: account,
      destination: other,
      authority: signer,
    }),
    'withdrawExcessLamports',
    { source: account, destination: other, authority: wallet },
    { kind: 'takeExcess', account, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    getUnwrapLamportsInstruction({ source: account, destination: other, authority: signer, amount: null }),
    'unwrapLamports',
    { source: account, destination: other, authority: wallet, amount: null },
    { kind: 'takeExcess', account, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    getUnwrapLamportsInstruction({ source: account, destination: other, authority: signer, amount: 7n }),
    'unwrapLamports',
    { source: account, destination: other, authority: wallet, amount: '7' },
    { kind: 'tokenTransfer', source: account, destination: other, authority: wallet, amount: 7n },
    null,
  ],
  [
    getWithdrawWithheldTokensFromMintInstruction({
      mint,
      feeReceiver: account,
      withdrawWithheldAuthority: signer,
    }),
    'withdrawWithheldTokensFromMint',
    { mint, feeRecipient: account, withdrawWithheldAuthority: wallet },
    { kind: 'takeFees', mint, destination: account, authority: wallet },
    'closesToOther',
  ],
  [
    getWithdrawWithheldTokensFromAccountsInstruction({
      mint,
      feeReceiver: account,
      withdrawWithheldAuthority: signer,
      numTokenAccounts: 1,
      sources: [other],
    }),
    'withdrawWithheldTokensFromAccounts',
    { mint, feeRecipient: account, withdrawWithheldAuthority: wallet },
    { kind: 'takeFees', mint, destination: account, authority: wallet },
    'closesToOther',
  ],
  [
    loaderInstruction(3, account, program, other, other, other, other, wallet),
    'upgrade',
    { programAccount: program, bufferAccount: other, spillAccount: other, authority: wallet },
    { kind: 'upgrade', program, upload: other, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    instructionFor(lookupTableProgram, [4, 0, 0, 0], account, wallet, other),
    'closeLookupTable',
    { lookupTableAccount: account, lookupTableAuthority: wallet, recipient: other },
    { kind: 'close', account, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    instructionFor(voteProgram, [3, 0, 0, 0, 7, 0, 0, 0, 0, 0, 0, 0], account, other, wallet),
    'withdraw',
    { voteAccount: account, destination: other, lamports: 7, withdrawAuthority: wallet },
    { kind: 'stakeWithdraw', lamports: 7n, signers: [wallet], destination: other },
    'withdrawsStake',
  ],
  [
    loaderInstruction(4, account, wallet, other),
    'setAuthority',
    { account, authority: wallet, newAuthority: other },
    handedOver,
    'handsOverAuthority',
  ],
  [
    loaderInstruction(5, account, other, wallet),
    'close',
    { account, authority: wallet, recipient: other },
    { kind: 'close', account, destination: other, authority: wallet },
    'closesToOther',
  ],
  [
    loaderInstruction(7, account, wallet, other),
    'setAuthorityChecked',
    { account, authority: wallet, newAuthority: other },
    handedOver,
    'handsOverAuthority',
  ],
];

test.each([
  ['a new program', 2, [wallet, account, program, other, other, other, other], [0, 0, 0, 0]],
  ['a program, by anyone', 6, [account, program, systemProgram, wallet], []],
  ['a program, by its owner', 9, [account, program, other, systemProgram, wallet], []],
] as const)('whoever pays for the room of %s pays its owner', (_, number, accounts, rest) => {
  const data = Uint8Array.of(number, 0, 0, 0, 0, 0, 1, 0, ...rest);
  const paid = { kind: 'transfer', authority: wallet, destination: account, lamports: 65_536n * 6_960n };
  const effectsWith = (owner: string) =>
    solanaEffectsOf(
      upgradeableLoaderProgram,
      [...accounts.map((address) => (number === 9 && address === other ? owner : address)), owner],
      data,
    );
  expect(effectsWith(other)).toEqual([paid]);
  expect(effectsWith(wallet)).toEqual(number === 6 ? [paid] : []);
});

test.each([
  [getCloseAccountInstruction({ account, destination: other, owner: program, multiSigners: [signer] })],
  [
    getSetAuthorityInstruction({
      owned: mint,
      owner: program,
      authorityType: AuthorityType.MintTokens,
      newAuthority: other,
      multiSigners: [signer],
    }),
  ],
])('what several people own together is not given away by one of them', (instruction) => {
  const accounts = instruction.accounts.map(({ address }) => address);
  const effects = solanaEffectsOf(instruction.programAddress, accounts, Uint8Array.from(instruction.data));
  expect(effects.some((effect) => solanaRefusalOf(effect, wallet) !== null)).toBe(true);
  expect(effects.every((effect) => solanaRefusalOf(effect, account) === null)).toBe(true);
});

test('whoever pays for more room in a token account is named', () => {
  const instruction = getReallocateInstruction({
    token: account,
    payer: signer,
    owner: other,
    newExtensionTypes: [ExtensionType.MemoTransfer],
  });
  const accounts = instruction.accounts.map(({ address }) => address);
  expect(solanaEffectsOf(instruction.programAddress, accounts, Uint8Array.from(instruction.data))).toEqual([
    { kind: 'makeRoom', account, owner: other, payer: wallet },
  ]);
});

test('lets those who made a token have what its transfers earn', async () => {
  const [destination] = await findAssociatedTokenPda({
    mint,
    owner: wallet,
    tokenProgram: token2022Program as Address,
  });
  expect(solanaRefusalOf({ kind: 'takeFees', mint, destination, authority: wallet }, wallet)).toBeNull();
});

test.each(cases)('knows what %o does, also as “%s”', (instruction, type, info, effect, reason) => {
  const { accounts = [], data = new Uint8Array(), programAddress: programId } = instruction;
  const addresses = accounts.map(({ address }) => address);
  const bytes = Uint8Array.from(data);
  expect(solanaEffectsOf(programId, addresses, bytes)).toEqual([effect]);
  expect(solanaInnerEffectsOf({ programId, accounts: addresses, data: base58.encode(bytes) })).toEqual([
    effect,
  ]);
  expect(solanaInnerEffectsOf({ programId, parsed: { type, info } })).toEqual([effect]);
  expect(solanaRefusalOf(effect as SolanaEffect, wallet)).toBe(reason);
  expect(solanaRefusalOf(effect as SolanaEffect, program)).toBe(reason === 'durableNonce' ? reason : null);
});

test.each([
  [1, 'authorize'],
  [4, 'updateValidatorIdentity'],
  [7, 'authorizeChecked'],
  [10, 'authorizeWithSeed'],
  [11, 'authorizeCheckedWithSeed'],
])("refuses what hands over a validator's keys: %i, in words “%s”", (number, type) => {
  const reasonsOf = (instruction: object) =>
    solanaInnerEffectsOf({ programId: voteProgram, ...instruction }).map((effect) =>
      solanaRefusalOf(effect, wallet),
    );
  const data = base58.encode(Uint8Array.of(number, 0, 0, 0));
  expect(reasonsOf({ data, accounts: [account, other, other, wallet] })).toContain('handsOverStake');
  expect(reasonsOf({ data, accounts: [account, other] })).toEqual([null]);
  expect(reasonsOf({ parsed: { type, info: { voteAccount: account } } })).toEqual(['handsOverStake']);
});

test.each([
  [6, 'withdrawConfidentialTransfer'],
  [7, 'confidentialTransfer'],
  [13, 'confidentialTransferWithFee'],
])('refuses to move amounts that nobody can read: %i, in words “%s”', (number, type) => {
  const unreadable = [{ kind: 'unreadable' }];
  expect(solanaEffectsOf(token2022Program, [account], Uint8Array.of(27, number))).toEqual(unreadable);
  expect(solanaInnerEffectsOf({ programId: token2022Program, parsed: { type, info: {} } })).toEqual(
    unreadable,
  );
});

test('judges each part of a batch in the words of a node, and none that it has no words for', () => {
  const reasonsOf = (info: object) =>
    solanaInnerEffectsOf({ programId: tokenProgram, parsed: { type: 'batch', info } }).map((effect) => [
      effect.kind,
      solanaRefusalOf(effect, wallet),
    ]);
  const close = { type: 'closeAccount', info: { account, destination: other, owner: wallet } };
  const approve = { type: 'approve', info: { ...approvalInfo, amount: '9' } };
  const rawClose = { accounts: [account, other, wallet], data: base58.encode(Uint8Array.of(9)) };
  expect(reasonsOf({ instructions: [approve, close, { parsed: close }, rawClose] })).toEqual([
    ['approve', null],
    ...Array(3).fill(['close', 'closesToOther']),
  ]);
  expect(reasonsOf({})).toEqual([['unreadable', 'malformed']]);
  expect(reasonsOf({ instructions: [approve, 'close'] })).toContainEqual(['unreadable', 'malformed']);
});

test.each([
  ['an empty one', systemProgram, []],
  ['a seed longer than the data', systemProgram, [3, 0, 0, 0, ...Array(32).fill(1), ...Array(40).fill(255)]],
  ['an authority cut short', stakeProgram, [1, 0, 0, 0, 1, 2, 3]],
  ['another program', program, [2, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0]],
])('says nothing of %s', (_, programId, data) => {
  expect(solanaEffectsOf(programId, [wallet, other, account], Uint8Array.from(data))).toEqual([]);
});
