/*
 * Holds the sentences and builds the failures with which wallet operations are turned down.
 * Refusals because of a loan or a running change share one failure type; a lock has its own, so
 * that callers can tell them apart.
 */
import type { Failure } from '#/core/error/failures';
import { fail } from '#/core/error/result';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import type { Failed } from '#/toolkit/result';
import { AppLockedFailure } from '../domain/app_locked_failure';
import { WalletRefusedFailure } from '../domain/wallet_refused_failure';
import type { EngineLoan } from './engine_loan';

export const sentences = {
  lent: 'Cloud backup is checking your wallets. Your funds are safe. Please try again in a moment.',
  changing: 'A wallet is still opening. Your funds are safe. Please try again in a moment.',
  engineBusy:
    'The wallet switch is still stopping the previous scan. Your funds are safe. Please try again in a moment.',
  locked: 'The app locked before the wallet opened. Unlock it to continue.',
} as const;

export function refuse(sentence: string): Failed<Failure> {
  return fail(new WalletRefusedFailure(sentence));
}

/** Null: the operation may begin. */
export function refuseWhileInUse(
  loan: EngineLoan,
  session: WalletSessionManager,
  operation: string,
): Failed<Failure> | null {
  // Asked before `isChanging`, because a loan runs inside a session change and both are then true.
  // The other order would blame a wallet switch for what the loan causes.
  if (loan.isActive) {
    return refuseWhileLent(operation);
  }
  if (session.isChanging) {
    AppLogger.i(`Onboarding: ${operation} refused — a wallet switch is still running.`);
    return refuse(sentences.changing);
  }
  return null;
}

export function refuseWhileLent(operation: string): Failed<Failure> {
  AppLogger.i(`Onboarding: ${operation} refused — a cloud-backup capture holds the engine.`);
  return refuse(sentences.lent);
}

/**
 * For an operation that had already begun, unlike the refusals above, which turn one down at its
 * start.
 */
export function stoppedByLock(operation: string): Failed<Failure> {
  AppLogger.i(`Onboarding: ${operation} stopped — the app locked meanwhile.`);
  return fail(new AppLockedFailure(sentences.locked));
}
