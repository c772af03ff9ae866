import { useEffect } from 'react';
import { dollarTokenAssetId } from '#/config/deployment';
import type { PrivatePayActivity } from '#/core/private_pay/private_pay_activity';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { ValueNotifier } from '#/toolkit/change_notifier';
import { useListenable } from '#/toolkit/use_listenable';

type PrivatePayCode = typeof import('#/core/private_pay/private_pay_activity');

/** Loaded for the first payment that can be a private one: most wallets never need it. */
const code = new ValueNotifier<PrivatePayCode | null>(null);

async function load(): Promise<void> {
  code.value = await import('#/core/private_pay/private_pay_activity');
}

/** The private payment that the transfer has paid for. */
export function usePrivatePayActivity(transfer: WalletTransfer | null): PrivatePayActivity | null {
  const loaded = useListenable(code, ({ value }) => value);
  const canBe = transfer !== null && !transfer.incoming && transfer.assetId === dollarTokenAssetId;
  const isMissing = canBe && loaded === null;
  useEffect(() => {
    if (isMissing) {
      void load();
    }
  }, [isMissing]);
  return canBe && loaded ? loaded.privatePayActivityFor(transfer) : null;
}
