import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { keypadInputFrom } from '#/core/money/keypad_input';
import { resolveRequestedAsset } from '#/core/payment_links/resolve_requested_asset';
import { SolanaPaySendOptions } from '#/core/wallet/chain_send_options';
import type { ScannedRequest } from './send_event';
import type { SendRequestNotice } from './send_fields';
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
  const elsewhere = otherNetwork(request, state.coin);
  if (elsewhere) {
    send.change({ requestNotice: elsewhere });
    return;
  }
  endLastRequest(send, inputs);
  const asset = requestedAsset(request, state);
  const isUnknown = asset === null && (request.assetId ?? request.assetTicker) !== null;
  send.change({ requestNotice: isUnknown ? 'unknownAsset' : null });
  if (asset) {
    inputs.selectAsset(send, asset);
  }
  const resolving = inputs.changeDestination(send, request.address);
  if (isUnknown) {
    // Nor would it mean an amount of the asset that is chosen now.
    inputs.changeAmount(send, '');
  } else if (namesAmount(request)) {
    // Also where it can't be read: what was typed for somebody else must not be paid in its place.
    inputs.changeAmount(send, requestedAmount(request, send.state.asset), 'crypto');
  }
  const comment = requestedComment(request, send.state);
  const amountInput = namesAmount(request) ? send.state.amountInput : '';
  send.change({
    payRequest: payRequestOf(request),
    requested: { amountInput, comment: comment.memo ?? comment.note ?? '' },
    ...comment,
  });
  await resolving;
}

/** What it was about is nothing for another payee. What the user has typed stays. */
function endLastRequest(send: SendScope, inputs: SendInputs): void {
  const { amountInput, memo, note, requested } = send.state;
  if (amountInput !== '' && amountInput === requested.amountInput) {
    inputs.changeAmount(send, '');
  }
  if (memo !== '' && memo === requested.comment) {
    send.change({ memo: '' });
  }
  if (note !== '' && note === requested.comment) {
    send.change({ note: '', shareNoteOnChain: false });
  }
}

/** Null: the request is for this wallet, or doesn't say whose it is. */
function otherNetwork({ chainId, coin }: ScannedRequest, ownCoin: CoinType): SendRequestNotice | null {
  if (chainId !== null && chainId !== ethereumChainId) {
    return 'unknownNetwork';
  }
  return coin !== null && coin !== ownCoin ? 'wrongNetwork' : null;
}

/** An amount of nothing in particular is one of the chain's own coin. */
function requestedAsset(request: ScannedRequest, { balances, coin }: SendState): Asset | null {
  const { assetId, assetTicker } = request;
  if (assetId === null && assetTicker === null) {
    return namesAmount(request) ? nativeAsset(coin) : null;
  }
  const own = [...balances.values()].map(({ asset }) => asset);
  const verified = verifiedAssets.filter(({ chainCoin }) => chainCoin === coin);
  // Anybody can send a token that calls itself USDT.
  return resolveRequestedAsset(assetId, [nativeAsset(coin), ...verified, ...own], assetTicker);
}

function namesAmount({ amount, atomicAmount }: ScannedRequest): boolean {
  return (amount ?? atomicAmount) !== null;
}

/** Empty when it can't be read without a doubt. */
function requestedAmount({ amount, atomicAmount }: ScannedRequest, { decimals }: Asset): string {
  const text = amount?.trim() ?? '';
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
