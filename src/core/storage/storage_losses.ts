import { ChangeNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';

/** Something that the device should have and hasn't, in words for the user. */
export interface StorageLoss {
  readonly title: string;
  readonly message: string;
}

interface Untold {
  readonly loss: StorageLoss;
  readonly ownerId: string | null;
}

/** What the user has not been told yet. Each loss waits until it has been read. */
export class StorageLosses extends ChangeNotifier {
  readonly #isThere: (ownerId: string) => boolean;
  #untold: readonly Untold[] = [];

  /** `isThere` says whether the owner of a profile has unlocked the app. */
  constructor(isThere: (ownerId: string) => boolean = () => true) {
    super();
    this.#isThere = isThere;
  }

  get first(): StorageLoss | null {
    return this.#untold.find((untold) => this.#concernsUser(untold))?.loss ?? null;
  }

  /**
   * What a profile has lost is for its owner alone: whoever reads of it on the lock screen, and then finds all in a decoy,
   * knows that there is more. Without an owner it is for anybody.
   */
  report(loss: StorageLoss, ownerId: string | null = null): void {
    if (!this.#untold.some((other) => other.loss === loss && other.ownerId === ownerId)) {
      this.#untold = [...this.#untold, { loss, ownerId }];
      this.notifyListeners();
    }
  }

  markRead(loss: StorageLoss): void {
    this.#untold = this.#untold.filter((other) => other.loss !== loss || !this.#concernsUser(other));
    this.notifyListeners();
  }

  #concernsUser({ ownerId }: Untold): boolean {
    return ownerId === null || this.#isThere(ownerId);
  }
}

export const storageLossesToken = token<StorageLosses>('StorageLosses');
