/*
 * Leads out of the restore in steps: 'opening' ends in an error and 'none', in 'biometrics', or in
 * `finish` at once. After 'biometrics' the caller has to call `finish`.
 */
import { useEffect, useRef, useState } from 'react';
import { AppLogger } from '#/core/utils/logger';
import type { RestoreExits } from './restore_exits';

type Exit = 'none' | 'opening' | 'biometrics';

/** Opens a wallet after the restore, and offers biometrics where the restore has set the first PIN. */
export function useRestoredWallet(exits: RestoreExits, isPinNew: boolean) {
  const [exit, setExit] = useState<Exit>('none');
  const [error, setError] = useState<string | null>(null);
  const isThere = useRef(true);
  // A ref keeps the choice made in `open` for a `finish` that comes after the biometrics step.
  const leadsToDuress = useRef(false);
  useEffect(() => {
    // Set again here because React's Strict Mode runs the cleanup and then the effect once more in
    // development.
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);

  const finish = () => {
    if (leadsToDuress.current && exits.setUpDuress) {
      exits.setUpDuress();
    } else {
      exits.finish();
    }
  };
  const open = async (walletId: string, { thenDuress = false } = {}) => {
    if (exits.needsUnlock()) {
      exits.unlockWallet(walletId);
      return;
    }
    leadsToDuress.current = thenDuress;
    setExit('opening');
    setError(null);
    const answer = await exits.openWallet(walletId);
    // A page left during the opening must neither navigate nor report an error.
    if (!isThere.current) {
      return;
    }
    if (!answer.ok) {
      AppLogger.w(`CloudRestore: opening the restored wallet failed — ${answer.failure.message}`);
      setExit('none');
      setError(answer.failure.words);
    } else if (isPinNew) {
      setExit('biometrics');
    } else {
      finish();
    }
  };
  return { exit, error, open, finish };
}
