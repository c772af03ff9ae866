import { zcashTipFloor } from '../estimate_zcash_restore_height';

/** Before it, no wallet of this app can have been paid. */
export const saplingActivationHeight = 419_200;

/** Blocks came less often before the upgrade, so the same time is fewer of them. */
const blocks = (height: number, before: number, since: number) => (height < zcashTipFloor ? before : since);

/** Whether people are shown that the wallet scans. Once it was synced, a few new blocks are nothing to tell. */
export function zcashCatchUpVisible(scanned: number, hasSynced: boolean, tip: number): boolean {
  return scanned < tip && (!hasSynced || tip - scanned > blocks(tip, 8, 24));
}

/** Whether the server is further back than a reorganisation of the chain could lead. */
export function zcashTipBehindWallet(scanned: number, tip: number): boolean {
  return scanned >= tip + blocks(tip, 40, 120);
}

/** The last block that can hold a transaction that was made at this tip by somebody else's rules. */
export const adoptedExpiryHeight = (tip: number): number => tip + 1 + blocks(tip + 1, 40, 120);
