import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapAmountToAtomic } from '../../../domain/amounts/swap_amount';
import { boundedUnits, fixedText } from '../../../domain/bridge/fixed_text';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import { ProviderQuote } from '../../../domain/quotes/provider_quote';
import { bridgeProviderId, dollarServiceName } from '../../../domain/swap_provider';
import type { SwapSides } from '../../../domain/swap_sides';
import { BridgeServerException } from '../bridge_server_exception';

/** Of each amount the bridge gives so much to who sent the user, in basis points. */
const shareBps = 40n;
const basisPoints = 10_000n;

type Terms = Partial<ConstructorParameters<typeof ProviderQuote>[0]>;

const row = { provider: bridgeProviderId, name: dollarServiceName, rateType: 'float' };

export function offerRow(
  { from, to }: SwapSides,
  { amount, amountTo, ...terms }: Terms & { readonly amount: bigint; readonly amountTo: bigint },
): ProviderQuote {
  const rate = displayRate(amount, from) && displayRate(amountTo, to) / displayRate(amount, from);
  return new ProviderQuote({ ...row, ...terms, ok: true, amountTo, rate: rate || null });
}

/** Why the bridge doesn't swap, as it stands. */
export function rawRefusalRow(error: string, max: bigint | null = null): ProviderQuote {
  return new ProviderQuote({ ...row, ok: false, error, max });
}

/** The same without its code for machines. */
export function refusalRow(text: string): ProviderQuote {
  return rawRefusalRow(TindralDollarBridge.refusalText(text));
}

export function wrongWalletText(label: string): string {
  return `This swap runs from your ${label} wallet. Open it to continue.`;
}

/** 503 is a refusal only where the bridge itself gives it. */
export function isUnavailable(error: unknown): error is BridgeServerException {
  return error instanceof BridgeServerException && error.statusCode === 503;
}

/** What is left of an amount that was told without our share. */
export function netOfShare(amount: bigint): bigint {
  return (amount * (basisPoints - shareBps)) / basisPoints;
}

export function outputAtomic(
  { estimatedOutput }: { readonly estimatedOutput?: unknown },
  to: SwapAsset,
): bigint {
  return swapAmountToAtomic(estimatedOutput, to.decimals, 'estimatedOutput');
}

export function atomicBound(
  value: number | null,
  { decimals }: SwapAsset,
  rounding: 'up' | 'down',
): bigint | null {
  return value === null ? null : BigInt(boundedUnits(value, decimals, rounding));
}

export function atomicOf(value: number, { decimals }: SwapAsset): bigint {
  return swapAmountToAtomic(fixedText(value, decimals), decimals, 'limit');
}

function displayRate(amount: bigint, { decimals }: SwapAsset): number {
  return amount > 0n ? Number(amount) / 10 ** decimals : 0;
}
