import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { CreateLaps } from './create_laps';
import type { OnboardingServices } from './onboarding_services';

/** The app's PIN, which comes with the first wallet. */
export class FirstPin {
  readonly #services: OnboardingServices;
  #isStored = false;

  constructor(services: OnboardingServices) {
    this.#services = services;
  }

  /** Whether it stored the PIN: without one, or when the app has its PIN already, there is nothing to do. */
  async store(pin: string | null, laps?: CreateLaps): Promise<boolean> {
    const { storage, pinHasher } = this.#services;
    if (pin === null || (await storage.hasPin('primary'))) {
      return false;
    }
    const record = await pinHasher.hash(pin);
    this.#isStored = true; // Also when the write fails: it may have got through.
    await storage.savePinHash('primary', record);
    laps?.lap('pin');
    await this.#hideWhetherThereAreOthers();
    laps?.lap('slots');
    return true;
  }

  /** For when the wallet failed after all: a PIN without a wallet would stand in the way of the one chosen next. */
  async takeBack(): Promise<void> {
    const { storage, registry, session } = this.#services;
    if (this.#isStored && !registry.mayHaveWallets) {
      await storage.deletePinHash('primary');
      session.recordPinCleared();
    }
  }

  async #hideWhetherThereAreOthers(): Promise<void> {
    try {
      await this.#services.ensureDummySlots();
    } catch (error) {
      AppLogger.w(`Onboarding: PIN slots not filled yet (${errorType(error)}).`);
    }
  }
}
