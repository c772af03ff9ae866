/*
 * Finds the names and decimals of an asset by its id, and words amounts with them. The app's own
 * list is asked first and needs no lookup; for other ids the gateway is asked, and its answer is
 * checked before use. `amountLineOf` relies on the result, and adds the id to the line only if the
 * asset is not verified.
 */
import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import { verifiedAssets } from '#/core/assets/verified_assets';
import { AppLogger } from '#/core/utils/logger';
import { asOptionalBigInt, textOrEmpty } from '#/core/wallet/engine/engine_value';
import { formatAtomicAmount } from '../companion_amounts';
import type { CompanionDaemonGateway } from '../companion_daemon_gateway';
import type { CompanionAmountLine } from '../companion_requests';

/** More than any chain's assets have. */
export const mostDecimals = 30;
const usualDecimals = 12n;

export interface CompanionAsset {
  readonly id: string;
  readonly ticker: string;
  readonly fullName: string;
  readonly decimals: number;
  /** The app knows it by its id. Of all others the names say nothing. */
  readonly isVerified: boolean;
}

/** Null when nobody can say what it is: then no amount of it can be shown, or allowed. */
export async function describeCompanionAsset(
  gateway: Pick<CompanionDaemonGateway, 'getAssetDescriptor'>,
  id: string,
): Promise<CompanionAsset | null> {
  const verified = verifiedAssets.find((asset) => asset.chain === 'zano' && asset.id === id);
  if (verified) {
    const { decimals, name, ticker } = verified;
    return { id, ticker, fullName: name, decimals, isVerified: true };
  }
  // Only 64 lower-case hex digits reach the gateway.
  if (!/^[0-9a-f]{64}$/.test(id)) {
    return null;
  }
  try {
    const descriptor = await gateway.getAssetDescriptor(id);
    const decimals = asOptionalBigInt(descriptor?.decimal_point ?? usualDecimals);
    // A descriptor that tells no decimals gets 12, but a missing descriptor gives null, whatever
    // the line above made of it. The upper bound also keeps the later `Number` exact.
    if (!descriptor || decimals === null || decimals < 0n || decimals > BigInt(mostDecimals)) {
      return null;
    }
    // If cleaning leaves nothing of the ticker, the first eight digits of the id stand in for it.
    const ticker = sanitizeTokenText(textOrEmpty(descriptor.ticker)) || `${id.slice(0, 8)}…`;
    const fullName = sanitizeTokenText(textOrEmpty(descriptor.full_name));
    return { id, ticker, fullName, decimals: Number(decimals), isVerified: false };
  } catch (error) {
    AppLogger.w(`Companion asset lookup failed: ${error}`);
    return null;
  }
}

/**
 * With 2 decimals, 125 atomic units read '1.25'.
 */
export function amountLineOf(atomic: bigint, asset: CompanionAsset): CompanionAmountLine {
  return {
    amount: formatAtomicAmount(atomic, asset.decimals),
    ticker: asset.ticker,
    unverifiedId: asset.isVerified ? null : asset.id,
  };
}
