import { WalletException } from '../../error/exceptions';

/** The engine's process ended under the open wallet. It never saw what was asked now, so nothing was sent. */
export class EngineStoppedException extends WalletException {
  constructor() {
    super('The wallet engine has stopped; the wallet must be opened again');
  }
}
