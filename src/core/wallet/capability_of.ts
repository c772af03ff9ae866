import type { WalletCapabilities } from './wallet_capabilities';

export type CapabilityName = keyof WalletCapabilities;

/** The operation that a wallet is known by to have the capability. No two share one. */
export const capabilityMarks: { readonly [Name in CapabilityName]: keyof WalletCapabilities[Name] } = {
  WalletEngineOps: 'submitTransfer',
  RatePricedEngineOps: 'buildRatePricedTransfer',
  TokenDirectoryOps: 'describeTokenContract',
  SyncNowOps: 'syncNow',
  RestoreHeightOps: 'restoreHeight',
  ZanoSwapOps: 'generateIonicSwapProposal',
  ZanoCompanionOps: 'invokeRaw',
  StakingOps: 'stakingSnapshot',
  ReceiveAddressKindsOps: 'receiveAddresses',
  PoolBalancesOps: 'poolBalances',
  ShieldFundsOps: 'stageShield',
  PoolMigrationOps: 'runMigrationStep',
};

/**
 * The wallet as one that has the capability, or null when it hasn't or there is no wallet. Features ask this and never
 * for the coin:
 *
 *     await capabilityOf(session.wallet, 'SyncNowOps')?.syncNow();
 */
export function capabilityOf<Name extends CapabilityName>(
  wallet: object | null,
  name: Name,
): WalletCapabilities[Name] | null {
  const mark: unknown = wallet && Reflect.get(wallet, capabilityMarks[name]);
  return typeof mark === 'function' ? (wallet as WalletCapabilities[Name]) : null;
}
