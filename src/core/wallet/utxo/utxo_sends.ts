import type { AppException } from '../../error/exceptions';
import { type BroadcastUncertainException, TransactionException } from '../../error/transaction_errors';
import { ElectrumUnreachableException } from '../../network/electrum/electrum_exceptions';
import { AppLogger } from '../../utils/logger';
import type { UtxoAccount } from './utxo_account';
import type { UtxoNetwork } from './utxo_network';
import type { UtxoServer } from './utxo_server';
import { BroadcastRefusedException, UtxoServerException } from './utxo_server_errors';

/** How a chain tells that a payment failed. */
export interface SendErrors {
  /** The network doesn't take it. */
  readonly refused: (reason: string) => TransactionException;
  /** It never left. */
  readonly notSent: (error: unknown) => AppException;
  /** It may have left. */
  readonly uncertain: (txid: string, error: unknown) => BroadcastUncertainException;
}

interface UtxoSendsParts {
  readonly network: UtxoNetwork;
  /** To the wallet's node, for one payment alone. */
  readonly connect: () => UtxoServer;
}

/**
 * Hands signed transactions to the network. Each is recorded before it leaves, so its coins count as spent from then
 * on, also after a restart, until the network lists it or an hour has passed.
 */
export class UtxoSends {
  readonly #parts: UtxoSendsParts;
  /** By id: those that a server has taken since the wallet was opened. */
  readonly #handedOver = new Set<string>();
  /** By id: those that may have left without an answer. */
  readonly #doubtful = new Set<string>();
  readonly #underWay = new Set<string>();

  constructor(parts: UtxoSendsParts) {
    this.#parts = parts;
  }

  /** Throws what `SendErrors` gives, or a `TransactionException` when the transaction can't be valid any more. */
  async send(account: UtxoAccount, txid: string, raw: string): Promise<void> {
    if (account.state.transactions.has(txid)) {
      return; // The network lists it.
    }
    const { coin, sendErrors } = this.#parts.network;
    this.#underWay.add(txid);
    try {
      if (!(await account.addPendingSend(txid, raw))) {
        throw new TransactionException(`The coins this ${coin.displayName} send spends are spent already`);
      }
      await this.#handOver(txid, raw).catch(async (error) => {
        // What can't be forgotten for good is sent again at the next opening.
        if (this.#doubtful.has(txid) || !(await account.dropPendingSend(txid))) {
          throw sendErrors.uncertain(txid, error);
        }
        throw error instanceof BroadcastRefusedException
          ? sendErrors.refused(error.message)
          : sendErrors.notSent(error);
      });
    } finally {
      this.#underWay.delete(txid);
    }
    this.#handedOver.add(txid);
    AppLogger.i(`${coin.displayName} send ${txid} broadcast`);
  }

  /** Hands over what was recorded before this opening of the wallet, what got no answer, and what was forgotten. */
  async sendAgain(server: UtxoServer, account: UtxoAccount, isOutdated: () => boolean): Promise<void> {
    for (const txid of this.#handedOver) {
      if (account.state.transactions.has(txid)) {
        this.#handedOver.delete(txid); // Should the network forget it, it is due again.
      }
    }
    for (const txid of account.pendingSends.keys()) {
      const send = account.state.pendingSends.get(txid);
      const isDue = send && !this.#handedOver.has(txid) && !this.#underWay.has(txid);
      if (isDue && !isOutdated()) {
        await this.#sendAgain(server, account, txid, send.raw);
      }
    }
  }

  async #handOver(txid: string, raw: string): Promise<void> {
    const server = this.#parts.connect();
    try {
      await server.verifyChain();
      await server.broadcast(raw).catch((error) => {
        const hasStayed =
          error instanceof BroadcastRefusedException || error instanceof ElectrumUnreachableException;
        if (!hasStayed) {
          this.#doubtful.add(txid);
        }
        throw error;
      });
    } finally {
      server.close();
    }
  }

  async #sendAgain(server: UtxoServer, account: UtxoAccount, txid: string, raw: string): Promise<void> {
    const { displayName } = this.#parts.network.coin;
    try {
      await server.broadcast(raw);
      this.#handedOver.add(txid);
    } catch (error) {
      if (error instanceof BroadcastRefusedException) {
        AppLogger.w(`${displayName} send ${txid} refused again: ${error.message}`);
        await account.dropPendingSend(txid);
      } else if (error instanceof UtxoServerException) {
        AppLogger.w(`${displayName} send ${txid} handed over again: ${error}`);
      } else {
        throw error;
      }
    }
  }
}
