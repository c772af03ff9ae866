/*
 * Runs a private Monero chain with the project's daemon and a wallet, and sends it orders from the
 * commands. An order goes from `send` over JSON-RPC to the practice node, which hands its text to
 * `MoneroChain.fill`; the wallet of a stranger pays, and the transaction's id comes back the same
 * way. The stranger can pay because the blocks' rewards go to him, so the first blocks have to be
 * mined before the node listens.
 */
import { isMoneroAddress } from '#/core/address/codecs/is_monero_address';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { parseJson } from '#/core/utils/parse_json';
import { Turns } from '#/toolkit/turns';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { OtherWallet } from '../../host/engines/monero/testing/other_wallet';
import { PrivateMonerod } from '../../host/engines/monero/testing/private_monerod';
import { MoneroPracticeNode } from '../monero/monero_practice_node';
import { askJsonRpc } from './ask_json_rpc';
import { localPortIn } from './local_port_in';
import { onEndSignal } from './on_end_signal';
import type { PracticeChain, PracticeOrder, PracticePayment } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';

const setting = 'XMR_NODES';
const usualPort = 21_006;
const blockTimeMs = 20_000;
/** New coins are locked for 60 blocks, and a payment hides each coin among 15 others. */
const firstBlocks = 90;
/**
 * Monero lets a received coin be spent only after 10 blocks.
 */
const unlockBlocks = 10;

/** Over the Monero project's own programs, which have to be installed. */
export const moneroPractice: PracticeChain = {
  knows: isMoneroAddress,
  fund: (order) => send('practice_fund', order),
  pay: (order) => send('practice_pay', order),
  received: async () => [],

  async serve(port = usualPort) {
    console.info('The first blocks are being made. This takes some seconds.');
    const chain = await MoneroChain.start();
    // Exits whether or not the two programs stop without an error.
    onEndSignal(() => void chain.stop().finally(() => process.exit()));
    setInterval(() => void chain.mine(1), blockTimeMs);
    const node = new MoneroPracticeNode(chain.port, (order) => chain.fill(order));
    await servePracticeNode(node, port, {
      greeting: `A Monero node listens. Its chain is its own, and ends with it.
The app takes it only when it is started with RIVEVIR_MONERO_CHAIN=practice. Use new wallets, in a folder of their own.`,
      settings: [setting],
      troubles: {},
    });
  },
};

async function send(method: string, order: PracticeOrder): Promise<PracticePayment> {
  const { address, amount: text, details } = order;
  const amount = decimalToAtomic(text, 12);
  // Refuses zero too. With 12 decimals the upper limit comes to 9007.199254740991 XMR.
  if (!amount || amount > BigInt(Number.MAX_SAFE_INTEGER)) {
    throw new EngineRefusal(`"${text}" is not an amount of XMR.`);
  }
  if (details.length > 0 && details[0]?.toUpperCase() !== 'XMR') {
    throw new EngineRefusal(`There is no "${details[0]}" on the chain of Monero.`);
  }
  // Sends atomic units as text: "1.5" goes out as "1500000000000".
  const txId = await askJsonRpc(await localPortIn(setting, usualPort), method, [address, `${amount}`]);
  return { ticker: 'XMR', txId: String(txId) };
}

/** A daemon, and a stranger who gets the reward of its blocks and pays whom people name. */
class MoneroChain {
  readonly #daemon: PrivateMonerod;
  readonly #stranger: OtherWallet;
  readonly #payee: string;
  /**
   * Shared by mining and paying, which both change the chain.
   */
  readonly #turns = new Turns();

  private constructor(daemon: PrivateMonerod, stranger: OtherWallet, payee: string) {
    this.#daemon = daemon;
    this.#stranger = stranger;
    this.#payee = payee;
  }

  static async start(): Promise<MoneroChain> {
    const daemon = await installed(PrivateMonerod.start());
    try {
      // From here on the daemon runs, so a failure of the wallet or of the first blocks has to
      // stop it before the error goes on.
      const stranger = await installed(OtherWallet.start(daemon));
      const chain = new MoneroChain(daemon, stranger, await stranger.address(0));
      // Of 90 rewards about 30 are past their lock of 60 blocks, more than the 16 coins that a
      // payment shows.
      await chain.mine(firstBlocks);
      return chain;
    } catch (error) {
      await daemon.stop();
      throw error;
    }
  }

  get port(): number {
    // The address is split at its colon, so it has to be a host and a port without a scheme before
    // them.
    return Number(this.#daemon.address.split(':')[1]);
  }

  mine(blocks: number): Promise<void> {
    return this.#turns.take(() => this.#daemon.mine(blocks, this.#payee));
  }

  /** Takes a JSON-RPC request, and answers it. */
  async fill(order: string): Promise<string> {
    // `params` has the order that `send` gives it: first the address, then the amount in atomic
    // units.
    const { method, params } = parseJson(order) as Readonly<Record<string, unknown>>;
    const [address = '', amount = ''] = params as readonly string[];
    try {
      const txId = await this.#turns.take(() => this.#stranger.pay([{ address, amount: BigInt(amount) }]));
      if (method === 'practice_fund') {
        // Takes a turn of its own after the payment's turn has ended. The answer waits for these
        // blocks, so funded coins can be spent once the command returns.
        await this.mine(unlockBlocks);
      }
      return JSON.stringify({ result: txId });
    } catch (error) {
      // A failed payment becomes an answer with error.message, the place where `askJsonRpc` looks
      // for the words of its refusal.
      return JSON.stringify({ error: { message: (error as Error).message } });
    }
  }

  async stop(): Promise<void> {
    await Promise.all([this.#stranger.stop(), this.#daemon.stop()]);
  }
}

async function installed<T>(starting: Promise<T>): Promise<T> {
  try {
    return await starting;
  } catch (error) {
    // Node gives this code when a program to start isn't found. Other errors pass through
    // unchanged.
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      throw new EngineRefusal(
        'This needs the programs "monerod" and "monero-wallet-rpc" of the Monero project.',
      );
    }
    throw error;
  }
}
