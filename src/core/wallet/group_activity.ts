import { zanoAssetId } from '../assets/zano_asset_id';
import { ActivityItem } from './activity_item';
import type { WalletTransfer } from './wallet_transfer';

/** Turns a wallet's transfers into activity rows, in the order in which their transactions first appear. */
export function groupActivity(transfers: readonly WalletTransfer[]): readonly ActivityItem[] {
  const transactions = new Map<string | symbol, WalletTransfer[]>();
  for (const transfer of transfers) {
    // Transfers without an id don't belong together.
    const key = transfer.txId || Symbol('no id');
    const legs = transactions.get(key);
    if (legs) {
      legs.push(transfer);
    } else {
      transactions.set(key, [transfer]);
    }
  }
  return [...transactions.values()].flatMap(rowsOf);
}

function rowsOf(allLegs: readonly WalletTransfer[]): readonly ActivityItem[] {
  const feeLeg = findFeeLeg(allLegs);
  const legs = allLegs.filter((leg) => leg !== feeLeg);
  const received = legs.find((leg) => leg.incoming);
  const sent = legs.find(isTokenSend) ?? legs.find((leg) => !leg.incoming);

  if (received && sent && assetIdOf(received) !== assetIdOf(sent)) {
    return [new ActivityItem({ kind: 'swapped', transfer: received, counterpart: sent, feeLeg })];
  }
  return legs.map(
    (leg) =>
      new ActivityItem({
        kind: leg.incoming ? 'received' : 'sent',
        transfer: leg,
        feeLeg: leg === sent ? feeLeg : null,
      }),
  );
}

/** A Zano wallet gives the fee of a token transfer as a leg of its own, in ZANO. */
function findFeeLeg(legs: readonly WalletTransfer[]): WalletTransfer | null {
  if (!legs.some(isTokenSend)) {
    return null;
  }
  const isFee = (leg: WalletTransfer) =>
    !leg.incoming && isZano(leg) && leg.amount > 0n && leg.amount === leg.feeAtomic;
  return legs.find(isFee) ?? null;
}

function isTokenSend(leg: WalletTransfer): boolean {
  return !leg.incoming && !isZano(leg);
}

function isZano(leg: WalletTransfer): boolean {
  return assetIdOf(leg) === zanoAssetId;
}

function assetIdOf(leg: WalletTransfer): string {
  return leg.assetId || zanoAssetId;
}
