import { storageLossesToken } from './core/storage/storage_losses';
import type { Cancel } from './toolkit/cancel';
import { sl } from './toolkit/locator';
import type { Router } from './toolkit/navigation/router';

/** Tells the user what the device has lost, one loss after the other, each until it has been read. */
export function followStorageLosses(router: Router): Cancel {
  const losses = sl.get(storageLossesToken);
  const { location } = router;
  let isTelling = false;
  const tell = async () => {
    const loss = losses.first;
    if (isTelling || !loss || !location.value || location.value.path === '/splash') {
      return;
    }
    isTelling = true;
    const { showStorageLoss } = await import('./show_storage_loss');
    const place = location.value;
    const isRead = await showStorageLoss(router, loss);
    isTelling = false;
    // When the app locks, say, another page takes the place of everything. There the user hears of it again.
    if (isRead || location.value === place) {
      losses.markRead(loss);
    }
    void tell();
  };
  const cancels = [losses, location].map((source) => source.addListener(() => void tell()));
  void tell();
  return () => {
    for (const cancel of cancels) {
      cancel();
    }
  };
}
