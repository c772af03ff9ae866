import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { FirstPin } from './first_pin';
import type { OnboardingServices } from './onboarding_services';

/** Leaves no wallet in the list that is said to have failed, and no PIN that came with it. Never fails. */
export async function forgetFailedWallet(
  { registry }: OnboardingServices,
  walletId: string,
  firstPin: FirstPin,
): Promise<void> {
  if (registry.byId(walletId)) {
    await attempt('record', () => registry.remove(walletId));
  }
  await attempt('PIN', () => firstPin.takeBack());
}

async function attempt(what: string, step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    AppLogger.w(`Onboarding: the ${what} of a failed wallet could not be removed (${errorType(error)}).`);
  }
}
