import { type ReactNode, useState } from 'react';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { sessionStakingWallet } from '../domain/session_staking_wallet';

interface StakingScopeProps {
  readonly builder: (wallet: StakingOps) => ReactNode;
}

/** A screen of the open wallet, which begins anew with each session. Empty for a wallet that can't stake. */
export function StakingScope({ builder }: StakingScopeProps) {
  return <ActiveSessionScope builder={() => <OfSession builder={builder} />} />;
}

function OfSession({ builder }: StakingScopeProps) {
  const [wallet] = useState(sessionStakingWallet);
  return wallet && builder(wallet);
}
