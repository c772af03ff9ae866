import { ChangeNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';

/** Something that the device should have and hasn't, in words for the user. */
export interface StorageLoss {
  readonly title: string;
  readonly message: string;
}

/** What the user has not been told yet. Each loss waits until it has been read. */
export class StorageLosses extends ChangeNotifier {
  #untold: readonly StorageLoss[] = [];

  get first(): StorageLoss | null {
    return this.#untold[0] ?? null;
  }

  report(loss: StorageLoss): void {
    if (!this.#untold.includes(loss)) {
      this.#untold = [...this.#untold, loss];
      this.notifyListeners();
    }
  }

  markRead(loss: StorageLoss): void {
    this.#untold = this.#untold.filter((other) => other !== loss);
    this.notifyListeners();
  }
}

export const storageLossesToken = token<StorageLosses>('StorageLosses');
