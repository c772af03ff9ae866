/*
 * Turns accounts into the JSON that nodes answer with, and reads token accounts for the history
 * and the searches too. describeAccount always has the base64 form at hand; for "jsonParsed" it
 * tries the token layouts, then the stake layout, and falls back to base64 when neither fits. A
 * token account doesn't hold its decimals, so its mint is fetched through the function "find".
 */
import {
  type Address,
  type EncodedAccount,
  isOption,
  type MaybeEncodedAccount,
  unwrapOption,
} from '@solana/kit';
import {
  AccountState,
  type Extension,
  getMintDecoder,
  getTokenDecoder,
  type Token,
} from '@solana-program/token-2022';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { RpcError } from '../servers/json_rpc';
import { parseStakeData } from './describe_stake';
import { nobody } from './nobody';
import { tokenPrograms } from './token_programs';

const mintLength = 82;
const tokenAccountLength = 165;
/** The byte after the length of a token account says what a longer account is. */
const mintMark = 1;

interface Wishes {
  readonly encoding: 'base64' | 'jsonParsed';
  readonly dataSlice?: { readonly offset: number; readonly length: number };
}

type FindAccount = (address: Address) => MaybeEncodedAccount;

/** An account as nodes tell of it. The others are asked for the decimals of tokens. */
export function describeAccount(account: MaybeEncodedAccount, options: unknown, find: FindAccount): unknown {
  if (!account.exists) {
    return null;
  }
  const { dataSlice, encoding } = wishesIn(options);
  const { executable, lamports, programAddress: owner, space } = account;
  // A slice that reaches past the end gives fewer bytes or none, without an error. It shortens the
  // base64 form only: parsed data and "space" still tell of the whole account.
  const { length, offset } = dataSlice ?? { offset: 0, length: account.data.length };
  const data = Buffer.from(account.data.slice(offset, offset + length)).toString('base64');
  const parsed =
    encoding === 'jsonParsed' ? (parseTokenData(account, find) ?? parseStakeData(account)) : null;
  // The epoch is a bigint because 2 ** 64 - 1 as a number would round up to 2 ** 64. Whatever
  // writes the answer has to cope with bigints, which plain JSON.stringify refuses.
  return { data: parsed ?? [data, 'base64'], executable, lamports, owner, rentEpoch: 2n ** 64n - 1n, space };
}

/** Null for all but accounts that hold tokens. */
export function readTokenAccount(account: EncodedAccount | MaybeEncodedAccount): Token | null {
  // An account that doesn't exist has no "data", so this test also sorts those out before anything
  // is decoded.
  const isToken = 'data' in account && isOfTokenProgram(account) && !isMint(account.data);
  const token =
    isToken && account.data.length >= tokenAccountLength ? getTokenDecoder().decode(account.data) : null;
  // Space that was set aside for a token account but never set up has the right length and still
  // belongs to nobody.
  return token && token.state !== AccountState.Uninitialized ? token : null;
}

/**
 * Puts the decimal point in by text, so that no digit of a large amount is lost; only uiAmount may
 * round. With 2 decimals, 5n is padded to "005", cut into "0.05" and stays so. With 3 decimals,
 * 1500n becomes "1.500" and then "1.5". With none, 100n becomes "100." and loses just the point,
 * which shields the zeros before it. A missing mint counts as 0 decimals.
 */
export function describeTokenAmount(amount: bigint, mint: MaybeEncodedAccount) {
  const decimals = mint.exists ? getMintDecoder().decode(mint.data).decimals : 0;
  const digits = `${amount}`.padStart(decimals + 1, '0');
  const text = `${digits.slice(0, digits.length - decimals)}.${digits.slice(digits.length - decimals)}`;
  const uiAmountString = text.replace(/\.?0*$/, '');
  return { amount: `${amount}`, decimals, uiAmount: Number(uiAmountString), uiAmountString };
}

/**
 * There is no default encoding: options that are missing or no object end in the error too.
 */
function wishesIn(options: unknown): Wishes {
  const { dataSlice, encoding } = isJsonObject(options) ? options : {};
  if (encoding !== 'base64' && encoding !== 'jsonParsed') {
    throw new RpcError(-32602, `This node doesn't know the encoding ${encoding}`);
  }
  return { encoding, ...(isJsonObject(dataSlice) && { dataSlice: dataSlice as Wishes['dataSlice'] }) };
}

function parseTokenData(account: EncodedAccount, find: FindAccount): unknown {
  if (!isOfTokenProgram(account)) {
    return null;
  }
  const program = account.programAddress === tokenPrograms.newer ? 'spl-token-2022' : 'spl-token';
  const token = readTokenAccount(account);
  // An account that is neither gives false here and null below, which lets describeAccount go on
  // to its other forms.
  const parsed = token
    ? parsedToken(token, find(token.mint))
    : isMint(account.data) && parsedMint(account.data);
  return parsed ? { program, parsed, space: account.space } : null;
}

function parsedToken(token: Token, mint: MaybeEncodedAccount) {
  const delegate = unwrapOption(token.delegate);
  const closeAuthority = unwrapOption(token.closeAuthority);
  // Spreading null adds nothing, so a missing delegate or close authority leaves no member behind.
  // A mint's missing authorities are told as null instead.
  const info = {
    ...(closeAuthority && { closeAuthority }),
    ...(delegate && { delegate, delegatedAmount: describeTokenAmount(token.delegatedAmount, mint) }),
    isNative: unwrapOption(token.isNative) !== null,
    mint: token.mint,
    owner: token.owner,
    state: token.state === AccountState.Frozen ? 'frozen' : 'initialized',
    tokenAmount: describeTokenAmount(token.amount, mint),
    ...extensionsIn(token.extensions),
  };
  return { type: 'account', info };
}

function parsedMint(data: EncodedAccount['data']) {
  const { decimals, extensions, freezeAuthority, isInitialized, mintAuthority, supply } =
    getMintDecoder().decode(data);
  const info = {
    decimals,
    freezeAuthority: unwrapOption(freezeAuthority),
    isInitialized,
    mintAuthority: unwrapOption(mintAuthority),
    supply: `${supply}`,
    ...extensionsIn(extensions),
  };
  return { type: 'mint', info };
}

function extensionsIn(extensions: Token['extensions']): JsonObject {
  const list = unwrapOption(extensions);
  return list ? { extensions: list.map(describeExtension) } : {};
}

function describeExtension({ __kind: kind, ...fields }: Extension) {
  // "TransferFeeConfig" becomes "transferFeeConfig".
  const extension = `${kind[0]?.toLowerCase()}${kind.slice(1)}`;
  const state = plainJson(fields);
  return isJsonObject(state) && Object.keys(state).length > 0 ? { extension, state } : { extension };
}

function plainJson(value: unknown): unknown {
  // Options are objects themselves, so they must be unwrapped before the test for objects below,
  // or their tags would end up in the answer.
  if (isOption(value)) {
    return plainJson(unwrapOption(value));
  }
  if (value instanceof Map) {
    return [...value];
  }
  if (Array.isArray(value)) {
    return value.map(plainJson);
  }
  if (isJsonObject(value)) {
    return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, plainJson(member)]));
  }
  return value === nobody ? null : value;
}

function isOfTokenProgram({ programAddress }: EncodedAccount): boolean {
  return programAddress === tokenPrograms.older || programAddress === tokenPrograms.newer;
}

/**
 * A plain mint has 82 bytes. One with extensions is filled up to the length of a token account,
 * and the mark follows at index 165. A plain token account has exactly 165 bytes, so it has no
 * such byte and fails both tests.
 */
function isMint(data: EncodedAccount['data']): boolean {
  return (
    data.length === mintLength || (data.length > tokenAccountLength && data[tokenAccountLength] === mintMark)
  );
}
