/*
 * Turns atomic amounts of the native coin into lines for the sheet, using the app's own record of
 * the asset, and holds the fixed network fee as such a line.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import type { CompanionAmountLine } from '../companion_requests';
import { amountLineOf } from './companion_asset';

const { decimals, id, name, ticker } = VerifiedAssets.zano;

export function zanoLine(atomic: bigint): CompanionAmountLine {
  return amountLineOf(atomic, { id, ticker, fullName: name, decimals, isVerified: true });
}

export const networkFeeLine = zanoLine(ZanoProtocol.feeAtomic);
