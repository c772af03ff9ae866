/*
 * Looks up the open wallet anew for each call and hands the call to it, so no wallet is kept here
 * from one call to the next.
 */
import { WalletException } from '../error/exceptions';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { capabilityOf } from '../wallet/capability_of';
import type { IonicSwapTerms, ZanoSwapOps } from '../wallet/wallet_capabilities';

/** Passes each call on to the Zano wallet that is open at that moment. */
export class SessionZanoSwapOps implements ZanoSwapOps {
  readonly #session: WalletSessionManager;

  constructor(session: WalletSessionManager) {
    this.#session = session;
  }

  /**
   * The wallet getter throws at once when it finds no Zano wallet; being async turns that into a
   * rejected promise for the caller.
   */
  async registerAlias(registration: { address: string; alias: string }): Promise<string> {
    return this.#wallet.registerAlias(registration);
  }

  async generateIonicSwapProposal(terms: IonicSwapTerms): Promise<string> {
    return this.#wallet.generateIonicSwapProposal(terms);
  }

  get #wallet(): ZanoSwapOps {
    const wallet = capabilityOf(this.#session.wallet, 'ZanoSwapOps');
    if (!wallet) {
      throw new WalletException('Swaps are only available on Zano');
    }
    return wallet;
  }
}
