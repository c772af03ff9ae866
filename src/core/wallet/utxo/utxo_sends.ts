import type { DeviceClock } from '#/platform/clock/device_clock';
import { nativeAsset } from '../../assets/native_asset';
import { WalletClosedException } from '../../error/exceptions';
import { OutdatedTransactionException } from '../../error/transaction_errors';
import {
  ElectrumRpcException,
  ElectrumUnreachableException,
} from '../../network/electrum/electrum_exceptions';
import { AppLogger } from '../../utils/logger';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { WalletTransfer } from '../wallet_transfer';
import type { UtxoAccount } from './utxo_account';
import type { UtxoNetwork } from './utxo_network';
import type { UtxoServer } from './utxo_server';
import { BroadcastRefusedException } from './utxo_server_errors';
import type { PendingSend } from './utxo_state';

interface UtxoSendsParts {
  readonly network: UtxoNetwork;
  readonly clock: DeviceClock;
  /** Null while the wallet is not open. */
  readonly account: () => UtxoAccount | null;
  /** To the wallet's node, for one payment alone. */
  readonly connect: () => UtxoServer;
  readonly onNews: () => void;
}

/**
 * Hands signed transactions to the network. The coins of each count as spent before it leaves, until the network lists it
 * or the account gives it up.
 */
export function utxoPayments(parts: UtxoSendsParts): PaymentsUnderWay<PendingSend> {
  const { clock, network, onNews } = parts;
  const account = () => {
    const open = parts.account();
    if (!open) {
      throw new WalletClosedException(`${network.coin.displayName} wallet closed`);
    }
    return open;
  };
  return new PaymentsUnderWay({
    coin: network.coin,
    clock,
    book: {
      isClosed: () => parts.account() === null,
      records: () => account().state.pendingSends,
      async save() {
        account().refresh();
        const refusal = await account().save();
        if (refusal) {
          throw refusal;
        }
      },
      // The ledger has the others.
      rowOf(payment) {
        const send = account().givenUp.get(payment.txId);
        return send ? failedRow(network, payment, send.amount) : null;
      },
    },
    replacedBy: ({ txId }) => account().givenUp.get(txId)?.replacedBy ?? null,
    endsAll: true, // After a scan, see `takeScan`.
    handOver: (payment) => handOver(parts, account(), payment),
    newsOf: async (payments) =>
      payments.map(({ txId }) => ({ fate: account().state.transactions.has(txId) ? 'landed' : 'open' })),
    onNews() {
      parts.account()?.refresh(); // What could not be written down is no record any more.
      onNews();
    },
  });
}

function failedRow({ coin }: UtxoNetwork, { sentAt, txId }: PendingSend, amount: bigint): WalletTransfer {
  const leg = { assetId: nativeAsset(coin).id, amount, incoming: false, confirmations: 0 };
  return new WalletTransfer({ ...leg, txId, timestamp: new Date(sentAt) });
}

async function handOver(
  { connect, network: { coin, sendErrors } }: UtxoSendsParts,
  { pendingSends, state }: UtxoAccount,
  { raw, txId }: PendingSend,
): Promise<true> {
  if (state.transactions.has(txId)) {
    return true; // The network lists it.
  }
  if (!pendingSends.has(txId)) {
    throw new OutdatedTransactionException(
      `The coins this ${coin.displayName} send spends are spent already`,
    );
  }
  const server = connect();
  let mayHaveLeft = false;
  try {
    await server.verifyChain();
    mayHaveLeft = true;
    await server.broadcast(raw);
    AppLogger.i(`${coin.displayName} send ${txId} broadcast`);
    return true;
  } catch (error) {
    if (error instanceof BroadcastRefusedException) {
      const isHeld = await holds(server, txId).catch((trouble) => {
        throw sendErrors.uncertain(txId, trouble);
      });
      if (isHeld) {
        AppLogger.w(`${coin.displayName}: ${txId} is with the network, though the server refused it`);
        return true;
      }
      throw sendErrors.refused(error.message);
    }
    const hasStayed = !mayHaveLeft || error instanceof ElectrumUnreachableException;
    throw hasStayed ? sendErrors.notSent(error) : sendErrors.uncertain(txId, error);
  } finally {
    server.close();
  }
}

/** Whether a server has a payment that it has just refused. Whoever takes its word alone pays twice. */
async function holds(server: UtxoServer, txId: string): Promise<boolean> {
  try {
    await server.transactions([txId]);
    return true;
  } catch (error) {
    if (error instanceof ElectrumRpcException) {
      return false;
    }
    throw error;
  }
}
