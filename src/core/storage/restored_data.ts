import { ChangeNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';

/**
 * Says that a backup has changed what the app keeps. Stores that tell of their own changes need nothing else; of the
 * others, open screens read again what they show:
 *
 *     const restores = useListenable(sl.get(restoredDataToken), ({ count }) => count);
 *     useEffect(() => void readNotes().then(setNotes), [restores]);
 */
export class RestoredData extends ChangeNotifier {
  #count = 0;

  get count(): number {
    return this.#count;
  }

  announce(): void {
    this.#count += 1;
    this.notifyListeners();
  }
}

export const restoredDataToken = token<RestoredData>('RestoredData');
