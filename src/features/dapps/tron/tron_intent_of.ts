/*
 * Tells what a contract body does in terms that can be shown to people. TRX and TRC-10 transfers
 * map directly, once their amount is positive. A contract call is first tried as a token call, and
 * becomes a token intent only if it is one and sends no TRX. Otherwise it stays a general call
 * with its selector and data, and with the token intent inside it if there was one.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { tronAddressOf } from '#/core/address/codecs/tron_address';
import type { Asset } from '#/core/assets/asset';
import { tronTokenAssetId } from '#/core/wallet/tron/tron_token_asset_id';
import { tokenCallOf } from '../tokens/token_call_of';
import type { TokenIntent } from '../tokens/token_intent';
import { tokenIntentOf } from '../tokens/token_intent_of';
import type { TronContractBody } from './tron_contract_body';
import { TronDappTxRefusal } from './tron_dapp_tx_refusal';
import type { TronTxIntent } from './tron_tx_intent';

/**
 * One to 19 digits without a leading zero, so that each id has a single spelling.
 */
const tokenId = /^[1-9][0-9]{0,18}$/;
const selectorDigits = 8;

export function tronIntentOf(body: TronContractBody, tokens: readonly Asset[]): TronTxIntent {
  switch (body.type) {
    case 'TransferContract':
      return { kind: 'trxTransfer', ...transferIn(body) };
    case 'TransferAssetContract': {
      // Twenty bytes are one more than the longest id: a longer name still fails the pattern
      // instead of being cut down to a valid one.
      const id = String.fromCharCode(...body.assetName.subarray(0, 20));
      if (!tokenId.test(id)) {
        throw new TronDappTxRefusal('unsupported', 'TRC-10 tokens named other than by id are not supported');
      }
      return { kind: 'trc10Transfer', tokenId: id, ...transferIn(body) };
    }
    case 'TriggerSmartContract':
      return callIntent(body, tokens);
  }
}

export function tronAddressIn(bytes: Uint8Array): string {
  // Drops the network prefix, the first of the 21 bytes, without checking it.
  return tronAddressOf(bytes.subarray(1));
}

function transferIn({ amount, to }: { readonly amount: bigint; readonly to: Uint8Array }) {
  // Amounts are read as signed numbers, so one below zero is possible and is refused along with
  // zero.
  if (amount <= 0n) {
    throw new TronDappTxRefusal('malformed', 'The transaction moves no amount');
  }
  return { to: tronAddressIn(to), amount };
}

type ContractCallBody = TronContractBody & { readonly type: 'TriggerSmartContract' };

function callIntent(body: ContractCallBody, tokens: readonly Asset[]): TronTxIntent {
  const { callValue } = body;
  // Zero is usual for a call, so only less than that is refused.
  if (callValue < 0n) {
    throw new TronDappTxRefusal('malformed', 'The call sends a negative amount');
  }
  const contract = tronAddressIn(body.contract);
  const data = bytesToHex(body.data);
  const ofToken = tokenIntentIn(body, { contract, data, tokens });
  // A token call that also sends TRX must not be shown as a mere transfer, which would hide the
  // TRX.
  if (ofToken && callValue === 0n) {
    return ofToken;
  }
  // Four bytes are eight digits: data that starts with 23b872dd gives "0x23b872dd", and fewer than
  // four bytes give null.
  const selector = data.length < selectorDigits ? null : `0x${data.slice(0, selectorDigits)}`;
  // Nobody can tell what the contract does for the TRX: a payment can come as an allowance that is taken back.
  const oddCall = ofToken && { ...ofToken, isOdd: true };
  return { kind: 'contractCall', contract, callValue, selector, data, ofToken: oddCall };
}

interface CallScope {
  readonly contract: string;
  /** In hexadecimal. */
  readonly data: string;
  readonly tokens: readonly Asset[];
}

function tokenIntentIn(body: ContractCallBody, { contract, data, tokens }: CallScope): TokenIntent | null {
  // Token calls name accounts by 20 bytes in hexadecimal, so the prefix goes here too.
  const [called, wallet] = [body.contract, body.owner].map((address) => bytesToHex(address.subarray(1)));
  // The wallet's address is needed to tell a `transferFrom` of its own tokens from one of a
  // stranger's.
  const call = tokenCallOf(data, { contract: called ?? '', wallet: wallet ?? '' });
  if (!call) {
    return null;
  }
  // Back to the form in which people read TRON addresses.
  const account = tronAddressOf(hexToBytes(call.account));
  return tokenIntentOf(call, { account, contract, assetId: tronTokenAssetId(contract) }, tokens);
}
