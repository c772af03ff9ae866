import { WalletException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { WalletServices } from '../wallet_services';
import type { CreateLaps } from './create_laps';

export type FirstPinServices = Pick<
  WalletServices,
  'ensureDummySlots' | 'pinHasher' | 'registry' | 'session' | 'storage'
>;

/** The app's PIN, which comes with the first wallet. */
export class FirstPin {
  readonly #services: FirstPinServices;
  #isStored = false;

  constructor(services: FirstPinServices) {
    this.#services = services;
  }

  /** Whether it stored the PIN: it doesn't when the app has one already. */
  async store(pin: string | null, laps?: CreateLaps): Promise<boolean> {
    const { storage, pinHasher } = this.#services;
    if (await storage.hasPin('primary')) {
      return false;
    }
    if (pin === null) {
      // Nothing would open the wallet again once the app has locked.
      throw new WalletException('The app has no PIN yet');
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
