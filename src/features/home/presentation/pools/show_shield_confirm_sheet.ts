import type { Router } from '#/toolkit/navigation/router';
import type { ShieldPlan } from '../../domain/shield_plan';
import type { WalletHomeBloc } from '../wallet_home_bloc';
import { WalletHomeShieldCancelled, WalletHomeShieldConfirmed } from '../wallet_home_event';
import { confirmShield } from './confirm_shield';

/** Shows the home's prepared shield and tells it the answer. */
export async function showShieldConfirmSheet(
  router: Router,
  home: WalletHomeBloc,
  plan: ShieldPlan,
): Promise<void> {
  const isConfirmed = await confirmShield(router, { coin: home.state.coin, plan, owner: home });
  home.add(isConfirmed ? new WalletHomeShieldConfirmed() : new WalletHomeShieldCancelled());
}
