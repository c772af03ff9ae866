import type { ReactNode } from 'react';
import { verifyLoadedPin } from '#/core/seed_access/verify_loaded_pin';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { sl } from '#/toolkit/locator';
import { unlockRepositoryToken } from '../domain/unlock_repository';
import { PinRequiredGate } from './pin_required_gate';

/** Puts a page behind the PIN. */
export type PinGuard = (page: ReactNode) => ReactNode;

export const pinRequired: PinGuard = (page) => (
  <PinRequiredGate session={sl.get(walletSessionManagerToken)} verifyPin={verifyLoadedPin}>
    {page}
  </PinRequiredGate>
);

/**
 * The first wallet is added before there is a PIN. Others can be added from the lock screen, where every PIN counts that
 * would unlock the app, and leads to its own profile.
 */
export const pinBeforeAddingWallet: PinGuard = (page) => (
  <PinRequiredGate
    session={sl.get(walletSessionManagerToken)}
    verifyPin={(pin) =>
      sl.get(walletSessionManagerToken).wallet
        ? verifyLoadedPin(pin)
        : sl.get(unlockRepositoryToken).enterProfile(pin)
    }
    pinExists={() => sl.get(secureStorageToken).hasPin('primary')}
    message={UnlockMessages.pinBeforeAddingWallet}
  >
    {page}
  </PinRequiredGate>
);
