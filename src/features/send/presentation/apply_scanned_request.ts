import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { keypadInputFrom } from '#/core/money/keypad_input';
import { resolveRequestedAsset } from '#/core/payment_links/resolve_requested_asset';
import { SolanaPaySendOptions } from '#/core/wallet/chain_send_options';
import type { ScannedRequest } from './send_event';
import type { SendInputs } from './send_inputs';
import type { SendScope } from './send_scope';
import type { SendState } from './send_state';

/** The only network that Ethereum wallets pay in. */
const ethereumChainId = 1;

/** Fills in what a payment request asks for. What it doesn't name stays as it is. */
export async function applyScannedRequest(
  send: SendScope,
  request: ScannedRequest,
  inputs: SendInputs,
): Promise<void> {
  const { state } = send;
  if (isForAnotherNetwork(request, state.coin)) {
    send.change({ requestNotice: 'wrongNetwork' });
    return;
  }
  const asset = requestedAsset(request, state);
  const isUnknown = asset === null && (request.assetId ?? request.assetTicker) !== null;
  send.change({ requestNotice: isUnknown ? 'unknownAsset' : null });
  if (asset) {
    inputs.selectAsset(send, asset);
  }
  const resolving = inputs.changeDestination(send, request.address);
  const amount = requestedAmount(request, send.state.asset, isUnknown);
  if (amount !== '') {
    inputs.changeAmount(send, amount, 'crypto');
  }
  send.change({ payRequest: payRequestOf(request), ...requestedComment(request, send.state) });
  await resolving;
}

function isForAnotherNetwork({ chainId, coin }: ScannedRequest, ownCoin: CoinType): boolean {
  return (coin !== null && coin !== ownCoin) || (chainId !== null && chainId !== ethereumChainId);
}

/** An amount of nothing in particular is one of the chain's own coin. */
function requestedAsset(request: ScannedRequest, { balances, coin }: SendState): Asset | null {
  const { amount, assetId, assetTicker, atomicAmount } = request;
  if (assetId === null && assetTicker === null) {
    return (amount ?? atomicAmount) === null ? null : nativeAsset(coin);
  }
  const own = [...balances.values()].map(({ asset }) => asset);
  const verified = verifiedAssets.filter(({ chainCoin }) => chainCoin === coin);
  return resolveRequestedAsset(assetId, [...own, ...verified], assetTicker);
}

/** Empty when there is none that can be read without a doubt. Units of an unknown token say nothing. */
function requestedAmount(
  { amount, atomicAmount, coin }: ScannedRequest,
  { decimals }: Asset,
  isUnknown: boolean,
): string {
  const text = amount?.trim() ?? '';
  if (isUnknown && (text === '' || coin === CoinType.solana)) {
    return '';
  }
  if (text !== '') {
    return /^[\d.]+$/.test(text) ? keypadInputFrom(text, decimals) : '';
  }
  return atomicAmount !== null && /^\d+$/.test(atomicAmount)
    ? atomicToDecimal(BigInt(atomicAmount), decimals)
    : '';
}

function payRequestOf({ address, coin, memo, references }: ScannedRequest): SendState['payRequest'] {
  const publicMemo = coin === CoinType.solana ? memo : null;
  return references.length === 0 && publicMemo === null
    ? null
    : { address: address.trim(), options: new SolanaPaySendOptions(references, publicMemo) };
}

function requestedComment({ memo }: ScannedRequest, state: SendState): Partial<SendState> {
  const comment = memo?.trim() ?? '';
  if (comment === '' || !state.supportsOnChainComment) {
    return {};
  }
  return state.usesMemoField ? { memo: comment } : { note: comment, shareNoteOnChain: true };
}
