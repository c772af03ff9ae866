import type { WalletEngineOps } from '#/core/wallet/wallet_capabilities';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { withTimeLimit } from '#/toolkit/timers';

const hourMs = 3_600_000;
/** The activity is asked for all the time, so it is there most often. */
const longestReadMs = 1_000;

/**
 * Whether the wallet has paid exactly as much within an hour. A page may say that nothing has come also of what somebody has
 * paid by hand, or before the app began.
 */
export async function hasPaidLately(
  { clock, wallet }: PaymentReader,
  { amount, assetId }: Pick<WalletTransfer, 'amount' | 'assetId'>,
): Promise<boolean> {
  const reading = wallet.getTransfersPage({ limit: 10, offset: 0 });
  const page = await withTimeLimit(reading, longestReadMs, () => null).catch(() => null);
  const isSame = (paid: WalletTransfer) =>
    !paid.incoming &&
    paid.purpose !== 'failed' &&
    paid.assetId === assetId &&
    paid.amount === amount &&
    clock.now() - paid.timestamp.getTime() < hourMs;
  return amount > 0n && (page?.transfers.some(isSame) ?? false);
}

interface PaymentReader {
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly wallet: Pick<WalletEngineOps, 'getTransfersPage'>;
}
