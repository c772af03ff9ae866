/*
 * Waits for a fitting moment, asks whether to send the shield, and reports the answer to the home
 * as an event.
 */
import type { Router } from '#/toolkit/navigation/router';
import { dueMoment } from '#/toolkit/overlays/quiet_moment';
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
  // Read before the wait: home counts only if no sheet or dialog lies on top of it.
  const isAtHome = router.location.value?.path === '/' && router.routes.at(-1)?.spec.kind === 'page';
  await dueMoment(isAtHome);
  // Another one may have been prepared meanwhile.
  if (home.isClosed || home.state.shieldPlan !== plan) {
    // No event is sent here, as a cancellation would hit the newer plan.
    return;
  }
  const isConfirmed = await confirmShield(router, { coin: home.state.coin, plan, owner: home });
  home.add(isConfirmed ? new WalletHomeShieldConfirmed() : new WalletHomeShieldCancelled());
}
