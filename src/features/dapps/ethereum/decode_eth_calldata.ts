import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { tokenCallOf } from '../tokens/token_call_of';
import type { TokenIntent } from '../tokens/token_intent';
import { tokenIntentOf } from '../tokens/token_intent_of';
import { type EtherWrapping, etherWrappingOf } from './ether_wrapping_of';

/** What people decide on. */
export type EthTxIntent =
  | { readonly kind: 'nativeTransfer'; readonly to: string; readonly value: bigint }
  | TokenIntent
  | {
      readonly kind: 'contractCall';
      readonly to: string;
      readonly value: bigint;
      /** "0xa9059cbb"; null for data too short to name a function. */
      readonly selector: string | null;
      /** In bytes. */
      readonly dataLength: number;
      readonly ofToken?: TokenIntent | null;
      readonly wrapping?: EtherWrapping | null;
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
  const ofToken = tokenIntentIn(digits, { to, tokens, wallet });
  if (ofToken && value === 0n) {
    return ofToken;
  }
  const selector = digits.length < selectorDigits ? null : `0x${digits.slice(0, selectorDigits)}`;
  return {
    kind: 'contractCall',
    to,
    value,
    selector,
    dataLength: digits.length / 2,
    wrapping: etherWrappingOf(digits, to, value),
    // Nobody can tell what the contract does for the ether: a payment can come as an allowance that is taken back.
    ofToken: ofToken && { ...ofToken, isOdd: true },
  };
}

interface CallScope {
  readonly to: string;
  readonly tokens: readonly Asset[];
  readonly wallet: string;
}

function tokenIntentIn(digits: string, { to, tokens, wallet }: CallScope): TokenIntent | null {
  const [contract = '', sender = ''] = [to, wallet].map((address) => address.slice(2).toLowerCase());
  const call = tokenCallOf(digits, { contract, wallet: sender });
  if (!call) {
    return null;
  }
  const [account, tokenContract] = [toEip55Address(call.account), toEip55Address(call.token)];
  const names = { account, contract: tokenContract, assetId: erc20AssetId(tokenContract) };
  return tokenIntentOf(call, names, tokens);
}
