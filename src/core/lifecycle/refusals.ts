/*
 * Builds the failed results with which wallet operations say no, each carrying a sentence for the
 * user. The helpers that take an operation name also log the reason at info level, while refuse
 * leaves logging to its caller.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { type Failed, fail } from '../error/result';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import { AppLockedFailure } from './app_locked_failure';
import type { EngineLoan } from './lend/engine_loan';
import { WalletRefusedFailure } from './wallet_refused_failure';

export function refuse(sentence: string): Failed {
  return fail(new WalletRefusedFailure(sentence));
}

/** Null: the operation may begin. */
export function refuseWhileInUse(
  loan: EngineLoan,
  session: WalletSessionManager,
  operation: string,
): Failed | null {
  // Checked before the session, so a lent engine is the reason given when both apply.
  if (loan.isActive) {
    return refuseWhileLent(operation);
  }
  if (session.isChanging) {
    AppLogger.i(`Onboarding: ${operation} refused — a wallet switch is still running.`);
    return refuse(WalletMessages.stillOpening);
  }
  return null;
}

export function refuseWhileLent(operation: string): Failed {
  AppLogger.i(`Onboarding: ${operation} refused — a cloud-backup capture holds the engine.`);
  return refuse(WalletMessages.engineLent);
}

/**
 * Uses a failure class of its own, so callers can tell a lock from an ordinary refusal.
 */
export function stoppedByLock(operation: string): Failed {
  AppLogger.i(`Onboarding: ${operation} stopped — the app locked meanwhile.`);
  return fail(new AppLockedFailure(WalletMessages.appLocked));
}
