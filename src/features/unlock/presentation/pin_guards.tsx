import type { ReactNode } from 'react';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { sl } from '#/toolkit/locator';
import { verifyLoadedPin } from '../domain/verify_loaded_pin';
import { PinRequiredGate } from './pin_required_gate';

/** Puts a page behind the PIN. */
export type PinGuard = (page: ReactNode) => ReactNode;

export const pinRequired: PinGuard = (page) => (
  <PinRequiredGate session={sl.get(walletSessionManagerToken)} verifyPin={verifyLoadedPin}>
    {page}
  </PinRequiredGate>
);

/** The first wallet is added before there is a PIN. */
export const pinBeforeAddingWallet: PinGuard = (page) => (
  <PinRequiredGate
    session={sl.get(walletSessionManagerToken)}
    verifyPin={verifyLoadedPin}
    pinExists={() => sl.get(secureStorageToken).hasPin('primary')}
    message={UnlockMessages.pinBeforeAddingWallet}
  >
    {page}
  </PinRequiredGate>
);
