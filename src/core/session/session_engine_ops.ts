/*
 * Lets features call the wallet engine without holding a wallet. The session is the only thing
 * kept: each call asks it for the wallet of that moment and looks there for the needed capability.
 * The basic operations fail when there is none, while the optional parts answer null, so that a
 * caller can ask first.
 */
import { token } from '#/toolkit/locator';
import { WalletException } from '../error/exceptions';
import { capabilityOf } from '../wallet/capability_of';
import type {
  PageRequest,
  RatePricedEngineOps,
  TokenDirectoryOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet/wallet_capabilities';
import type { WalletSessionManager } from './wallet_session_manager';

/** Passes each call on to the wallet that is open at that moment, so that features needn't hold one. */
export class SessionEngineOps implements WalletEngineOps {
  readonly #session: WalletSessionManager;

  constructor(session: WalletSessionManager) {
    this.#session = session;
  }

  /**
   * `async` matters here: `#engine` throws synchronously, and this turns the throw into a rejected
   * promise, so callers have one way to handle failure.
   */
  async getTransfersPage(page: PageRequest): Promise<TransfersPage> {
    return this.#engine.getTransfersPage(page);
  }

  async submitTransfer(order: TransferOrder): Promise<string> {
    return this.#engine.submitTransfer(order);
  }

  async validateAddress(address: string): Promise<boolean> {
    return this.#engine.validateAddress(address);
  }

  async store(): Promise<void> {
    return this.#engine.store();
  }

  /**
   * The result is the wallet itself, so it doesn't follow a later change of session. Read it again
   * after a wait.
   */
  get ratePriced(): RatePricedEngineOps | null {
    return capabilityOf(this.#session.wallet, 'RatePricedEngineOps');
  }

  get tokenDirectory(): TokenDirectoryOps | null {
    return capabilityOf(this.#session.wallet, 'TokenDirectoryOps');
  }

  get #engine(): WalletEngineOps {
    const engine = capabilityOf(this.#session.wallet, 'WalletEngineOps');
    if (!engine) {
      throw new WalletException('No on-device wallet engine for the active session');
    }
    return engine;
  }
}

export const walletEngineOpsToken = token<SessionEngineOps>('WalletEngineOps');
