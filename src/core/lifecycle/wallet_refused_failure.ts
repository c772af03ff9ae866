import { WordedFailure } from '../error/failures';

/** No wallet can be added or opened now. */
export class WalletRefusedFailure extends WordedFailure {}
