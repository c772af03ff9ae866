import { WalletException } from '../../error/exceptions';

/** The engine's process ended under the open wallet, which has to be opened again. Nothing was sent. */
export class EngineStoppedException extends WalletException {}
