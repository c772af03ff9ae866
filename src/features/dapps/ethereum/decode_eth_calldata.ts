import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import { tokenCallOf } from './token_call_of';

/** Collectibles of one contract. */
export interface TokenPieces {
  readonly count: bigint;
  /** Which one; null for several. */
  readonly number: bigint | null;
}

/** What a call asks of a token. `to` is the token's contract. */
export type EthTokenIntent =
  | {
      readonly kind: 'tokenTransfer';
      readonly to: string;
      readonly recipient: string;
      readonly amount: bigint;
      /** Which of a collection, if there can be many of each. */
      readonly number?: bigint | null;
      /** Null for a token that the wallet doesn't know. */
      readonly token: Asset | null;
      /** What its contract says of such a one. Null: it has none. */
      readonly decimals?: number | null;
    }
  | {
      readonly kind: 'tokenApprove';
      readonly to: string;
      readonly spender: string;
      readonly allowance: bigint;
      /** What it is for, should the contract keep collectibles. */
      readonly pieces?: TokenPieces | null;
      /** Which of a collection it is for, and nothing else. Null: several that somebody offers. */
      readonly number?: bigint | null;
      /** It comes on top of the earlier one. */
      readonly adds?: boolean;
      readonly unlimited: boolean;
      readonly token: Asset | null;
      readonly decimals?: number | null;
    };

/** What people decide on. `to` is where the transaction goes; for tokens it is their contract. */
export type EthTxIntent =
  | { readonly kind: 'nativeTransfer'; readonly to: string; readonly value: bigint }
  | EthTokenIntent
  | {
      readonly kind: 'contractCall';
      readonly to: string;
      readonly value: bigint;
      /** "0xa9059cbb"; null for data too short to name a function. */
      readonly selector: string | null;
      /** In bytes. */
      readonly dataLength: number;
      /**
       * What it does beside taking ether. Tokens of the first years take some with any call, and so do many collectibles: a
       * little of it hides neither an allowance nor a payment.
       */
      readonly ofToken?: EthTokenIntent | null;
    };

const selectorDigits = 8;

/** What a transaction does, by its data in hexadecimal. `wallet` is who sends it. */
export function decodeEthCalldata(
  data: string,
  to: string,
  tokens: readonly Asset[],
  value: bigint,
  wallet = '',
): EthTxIntent {
  const digits = data.trim().replace(/^0x/i, '').toLowerCase();
  if (digits === '') {
    return { kind: 'nativeTransfer', to, value };
  }
  const ofToken = tokenIntentOf(digits, { to, tokens, wallet });
  if (ofToken && value === 0n) {
    return ofToken;
  }
  const selector = digits.length < selectorDigits ? null : `0x${digits.slice(0, selectorDigits)}`;
  return { kind: 'contractCall', to, value, selector, dataLength: digits.length / 2, ofToken };
}

interface CallScope {
  readonly to: string;
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

function tokenIntentOf(digits: string, { to, tokens, wallet }: CallScope): EthTokenIntent | null {
  const [contract = '', sender = ''] = [to, wallet].map((address) => address.slice(2).toLowerCase());
  const call = tokenCallOf(digits, { contract, wallet: sender });
  if (!call) {
    return null;
  }
  const { amount, number } = call;
  const [account, tokenContract] = [toEip55Address(call.account), toEip55Address(call.token)];
  const token = tokens.find(({ id }) => id === erc20AssetId(tokenContract)) ?? null;
  return call.kind === 'transfer'
    ? { kind: 'tokenTransfer', to: tokenContract, recipient: account, amount, number, token }
    : {
        kind: 'tokenApprove',
        to: tokenContract,
        spender: account,
        allowance: amount,
        ...(call.adds && { adds: true }),
        unlimited: isEffectivelyUnlimitedAllowance(amount),
        token,
      };
}
