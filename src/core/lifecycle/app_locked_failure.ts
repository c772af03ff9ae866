import { WalletRefusedFailure } from './wallet_refused_failure';

/** The wallet is there, but the app locked before it opened. */
export class AppLockedFailure extends WalletRefusedFailure {}
