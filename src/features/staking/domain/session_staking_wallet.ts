/*
 * Finds the open wallet's staking operations through the session, behind the feature flag of its
 * coin.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { sl } from '#/toolkit/locator';

/** The open wallet, if it can stake. */
export function sessionStakingWallet(): StakingOps | null {
  // Null without a session manager or an open wallet, so callers may ask at any time.
  const wallet = sl.isRegistered(walletSessionManagerToken) ? sl.get(walletSessionManagerToken).wallet : null;
  return wallet && FeatureFlags.nativeStakingFor(wallet.coin) ? capabilityOf(wallet, 'StakingOps') : null;
}
