/*
 * Registers the services that build and submit transfers. Each factory looks up what it needs only
 * when it runs, so the session's engine operations have to be registered by the time the
 * repository is first created.
 */
import { sl } from '#/toolkit/locator';
import { walletEngineOpsToken } from '../session/session_engine_ops';
import { BuildTransfer, buildTransferToken } from './build_transfer';
import { sendRepositoryToken } from './send_repository';
import { SendRepositoryImpl } from './send_repository_impl';
import { SubmitTransfer, submitTransferToken } from './submit_transfer';

export function initTransfers(): void {
  sl.registerLazySingleton(sendRepositoryToken, () => new SendRepositoryImpl(sl.get(walletEngineOpsToken)));
  sl.registerLazySingleton(buildTransferToken, () => new BuildTransfer());
  sl.registerLazySingleton(submitTransferToken, () => new SubmitTransfer(sl.get(sendRepositoryToken)));
}
