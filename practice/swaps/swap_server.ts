import { sha256 } from '#/core/crypto/sha256';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { Turns } from '#/toolkit/turns';
import { Ledger as ZanoLedger } from '../../host/engines/zano/ledger';
import { ledgerPath as zanoLedgerPath } from '../../host/engines/zano/ledger_path';
import { walletKeysOf } from '../../host/engines/zano/wallet_keys';
import { Ledger as ZcashLedger } from '../../host/engines/zcash/ledger';
import { ledgerPath as zcashLedgerPath } from '../../host/engines/zcash/ledger_path';
import { createAppPaths } from '../../host/storage/app_paths';
import { RampDesk } from '../ramp/ramp_desk';
import { HttpRefusal, HttpServer } from '../servers/http_server';
import { ZanoPayer } from '../zano/zano_payer';
import { ZanoTrader } from '../zano/zano_trader';
import { ZcashPayer } from '../zcash/zcash_payer';
import { bridgeAddresses } from './bridge/bridge_contracts';
import { BridgeDesk } from './bridge/bridge_desk';
import { DepositPartnerDesk } from './deposit_partner_desk';
import { falsify } from './falsify';
import { ProviderDesk } from './provider_desk';
import { requestAt } from './service_paths';
import type { SwapFate, SwapLie } from './swap_faults';
import type { SwapOrder } from './swap_order';
import { SwapOrders } from './swap_orders';
import { SwapPrices } from './swap_prices';
import { SwapRefusal, type SwapRoutes } from './swap_request';
import type { PayingChains } from './swap_side';
import { ZanoDesk } from './zano_desk';

/** The same each time, so that a line in ".env" stays true. Its coins are worth nothing. */
const tradersKey = sha256(new TextEncoder().encode('practice swaps'));

interface SwapServerParts {
  /** Those of Zano and Zcash come with `follow`. */
  readonly chains: PayingChains;
  /** So many blocks have to hold a deposit before it counts. Default: 1. */
  readonly confirmations?: number;
  /** Gets each step of each order as a line. */
  readonly tell?: (line: string) => void;
}

/**
 * The services behind all swaps. It sees deposits on practice chains and pays out there:
 *
 *     const { swaps, settings } = await startSwaps({ bitcoin: chain, ethereum });
 *     const app = await startApp({ wallets: ['zano'], settings });
 *     swaps.follow(app.dataFolder); // Zano and Zcash too
 *     await swaps.advance(); // each order takes its next step
 *     swaps.fate = 'refunds';
 *     swaps.lie = 'another';
 *     swaps.changes = { create: (order) => ({ ...order, depositAddress: mine }) };
 *     swaps.faults = { create: { losesAnswer: true } }; // the order is there, and nobody says so
 */
export class SwapServer extends HttpServer {
  readonly prices = new SwapPrices();
  readonly providers: ProviderDesk;
  readonly bridge: BridgeDesk;
  /** Buys and sells coins for money. */
  readonly ramp: RampDesk;
  readonly #partner: DepositPartnerDesk;
  /** Of its wallet. */
  readonly zanoAddress = walletKeysOf(tradersKey).address;
  lie: SwapLie | null = null;
  /** By the names of requests: what becomes of a right answer. */
  changes: Readonly<Record<string, (answer: unknown) => unknown>> = {};
  readonly #chains: PayingChains;
  readonly #orders: SwapOrders;
  /** What answers in an envelope. */
  readonly #wrapped: SwapRoutes;
  readonly #plain: SwapRoutes;
  readonly #turns = new Turns();
  #trader: ZanoTrader | null = null;
  #answers = 0;

  constructor({ chains, confirmations = 1, tell = () => {} }: SwapServerParts) {
    super();
    this.#orders = new SwapOrders(tell, confirmations);
    this.#chains = { ...chains };
    const lie = () => this.#lieNow;
    const parts = { chains: this.#chains, orders: this.#orders, prices: this.prices, lie, tell };
    this.providers = new ProviderDesk(parts);
    this.#partner = new DepositPartnerDesk(parts);
    this.ramp = new RampDesk(parts);
    this.bridge = new BridgeDesk({ ...parts, zanoAddress: this.zanoAddress, contractChains: chains });
    this.#plain = { ...this.providers.routes, ...this.#partner.routes, ...this.ramp.routes };
    const ofBridge = Object.entries(this.bridge.routes).map(([name, route]) => [`bridge/${name}`, route]);
    this.#wrapped = { ...new ZanoDesk(() => this.#trader, parts).routes, ...Object.fromEntries(ofBridge) };
  }

  /** From now on it is on the chains of Zano and Zcash that the wallets in this data folder use. */
  follow(dataFolder: string): void {
    const paths = createAppPaths(dataFolder);
    const ledger = new ZanoLedger(paths.resolve(zanoLedgerPath));
    this.#trader = new ZanoTrader(ledger, tradersKey);
    Object.assign(this.#chains, {
      zano: new ZanoPayer(ledger),
      zcash: new ZcashPayer(new ZcashLedger(paths.resolve(zcashLedgerPath))),
    });
  }

  get fate(): SwapFate | null {
    return this.#orders.fate;
  }

  set fate(fate: SwapFate | null) {
    this.#orders.fate = fate;
  }

  /** They lead the app to it. */
  get settings(): Readonly<Record<string, string>> {
    return {
      ZARUZI_API_URL: this.url,
      DOZOV_PROXY_BASE: this.url,
      TD_SWAP_SERVER_URL: this.url,
      TD_SWAP_SERVER_ADDRESS: this.zanoAddress,
      BRIDGE_ETHEREUM_ROUTER: bridgeAddresses.ethereumRouter,
      BRIDGE_TRON_ROUTER: bridgeAddresses.tronRouter,
    };
  }

  /** The oldest first. */
  get orders(): readonly SwapOrder[] {
    return this.#orders.all;
  }

  get latestOrder(): SwapOrder | null {
    return this.#orders.latest;
  }

  /** Each order takes its next step, if it can. */
  advance(): Promise<void> {
    return this.#turns.take(async () => {
      await this.bridge.contractDeposits.look();
      await this.#partner.look();
      await this.#orders.advance();
    });
  }

  /** A status goes back in every second answer. */
  get #lieNow(): SwapLie | null {
    return this.lie === 'back' && this.#answers % 2 === 0 ? null : this.lie;
  }

  protected override nameOf({ pathname }: URL): string {
    return requestAt(pathname) ?? pathname;
  }

  protected async answer(url: URL, text: string): Promise<unknown> {
    const name = this.nameOf(url);
    this.requests.push(name);
    this.#answers += 1;
    const request = {
      query: Object.fromEntries(url.searchParams),
      body: parseJsonOrNull(text),
      path: url.pathname.split('/').slice(1).map(decodeURIComponent),
    };
    const isWrapped = Object.hasOwn(this.#wrapped, name);
    const answer = await (isWrapped ? this.#wrapped : this.#plain)[name]?.(request);
    if (answer === undefined) {
      return undefined;
    }
    if (answer instanceof SwapRefusal) {
      const { message, payload, status } = answer;
      return isWrapped
        ? { status, message, payload }
        : new HttpRefusal(status, { error: message, ...payload });
    }
    const told = falsify(this.changes[name]?.(answer) ?? answer, this.lie);
    return isWrapped ? { status: 200, payload: told } : told;
  }
}
