import { WalletFailure } from '#/core/error/failures';

/** The wallet is there, but the app locked before it opened. */
export class AppLockedFailure extends WalletFailure {}
