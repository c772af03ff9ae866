import { token } from '#/toolkit/locator';
import { withTimeLimit } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import type { ActiveProfile } from '../profile/active_profile';
import type { ProfileId } from '../profile/profile_id';
import { tryProfileStep } from '../profile/try_profile_step';
import type { ProfileBound } from '../profile_bound/profile_bound';
import type { WalletSessionManager } from './wallet_session_manager';

/** Somebody waits for the profile to open, and is better told to try again. */
const longestWaitMs = 60_000;
/** An engine that hangs would keep one PIN from its wallets, and not the other. Who needs the engine waits for it then. */
const longestEngineWaitMs = 2_000;

interface ProfileSwitcherParts {
  readonly activeProfile: ActiveProfile;
  readonly session: WalletSessionManager;
  /** Whether there still is such a profile. */
  readonly exists: (id: ProfileId) => Promise<boolean>;
  readonly boundServices: () => readonly ProfileBound[];
  /** Resolves when no backup runs. */
  readonly backupsIdle: () => Promise<void>;
  /** Resolves when the wallet engine has ended what it was doing. */
  readonly engineIdle: () => Promise<void>;
  /** Whether something uses the wallet engine without an open wallet. */
  readonly isEngineLent: () => boolean;
  readonly clearWebData: () => Promise<void>;
  /** What every start of the app does for its profile, in order. */
  readonly startUpSteps: ReadonlyArray<(id: ProfileId) => Promise<void>>;
}

/** Changes the loaded profile, one change after the other. */
export class ProfileSwitcher {
  readonly #parts: ProfileSwitcherParts;
  readonly #changes = new Turns();

  constructor(parts: ProfileSwitcherParts) {
    this.#parts = parts;
  }

  /** Resolves when the profile is ready for use. Fails, and changes nothing, while a wallet is open or in work. */
  activate(id: ProfileId): Promise<void> {
    return this.#changes.take(() => this.#activate(id));
  }

  async #activate(id: ProfileId): Promise<void> {
    const { activeProfile, session } = this.#parts;
    if (id === activeProfile.id) {
      return;
    }
    if (session.wallet) {
      throw new Error('a wallet is open; close it before changing profile');
    }
    activeProfile.beginChange();
    try {
      await withTimeLimit(this.#getReadyFor(id), longestWaitMs, () => {
        throw new Error('the work of the loaded profile does not end');
      });
      activeProfile.id = id;
      await this.#startNewWork(id);
    } finally {
      activeProfile.endChange();
    }
    activeProfile.publish();
  }

  /** Whatever still runs for the old profile would write into the new one. */
  async #getReadyFor(id: ProfileId): Promise<void> {
    const { session, backupsIdle, engineIdle, exists, isEngineLent } = this.#parts;
    let generation: number;
    do {
      generation = session.generation;
      await session.changesSettled();
      await session.pendingCloses;
      await backupsIdle();
      await withTimeLimit(engineIdle(), longestEngineWaitMs, () => {});
      // The end of a backup may have opened a wallet again.
      await session.changesSettled();
    } while (session.generation !== generation && !session.wallet);
    // Its PIN was checked before the wait, and with the last real wallet its decoys go.
    if (!(await exists(id))) {
      throw new Error('the profile has gone');
    }
    if (isEngineLent()) {
      throw new Error('the wallet engine is in use');
    }
    if (session.wallet) {
      throw new Error('a wallet opened while the profile was changing');
    }
  }

  /** Never fails: half of the services in the old profile would be worse than one without its data. */
  async #startNewWork(id: ProfileId): Promise<void> {
    const { boundServices, clearWebData, startUpSteps } = this.#parts;
    // All begin at the moment of the change: one that came later could write its old state into the new profile.
    await Promise.all(
      boundServices().map((service) =>
        tryProfileStep(`${service.constructor.name} could not be reset`, () => service.resetForProfile()),
      ),
    );
    await tryProfileStep('website data could not be cleared', clearWebData);
    for (const step of startUpSteps) {
      await tryProfileStep('a start-up step failed', () => step(id));
    }
  }
}

export const profileSwitcherToken = token<ProfileSwitcher>('ProfileSwitcher');
