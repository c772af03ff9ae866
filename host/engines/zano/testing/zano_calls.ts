import { parseJson } from '#/core/utils/parse_json';

interface Movement {
  readonly amount: number | bigint;
  readonly asset_id: string;
  readonly is_income: boolean;
}

interface Transfer {
  readonly tx_hash: string;
  readonly height: number;
  readonly employed_entries: { readonly spent: readonly unknown[] };
  readonly subtransfers: readonly Movement[];
  readonly subtransfers_by_pid: readonly { readonly subtransfers: readonly Movement[] }[];
}

interface Balance {
  readonly asset_info: { readonly ticker: string };
  readonly total: number | bigint;
  readonly unlocked: number | bigint;
}

/** The members that tests read. Each reply has some of them. */
export interface Reply {
  readonly error: { readonly message: string };
  readonly wallet_id: number;
  readonly seed: string;
  readonly wi: { readonly address: string; readonly balances: readonly Balance[] };
  readonly wi_extended: { readonly seed: string; readonly spend_public_key: string };
  readonly current_wallet_height: number;
  readonly current_daemon_height: number;
  readonly sync_speed: number;
  readonly progress: number;
  readonly transfers: readonly Transfer[];
  readonly total_transfers: number;
  readonly tx_hash: string;
  readonly tx_id: string;
  readonly tx_blob: string;
  readonly transactions: readonly { readonly state: string }[];
  readonly hex_raw_proposal: string;
  readonly sig: string;
  readonly pkey: string;
}

/** Speaks to an engine as its wallet does, without the entry points' long names. */
export class ZanoCalls {
  readonly #call: (method: string, ...values: readonly unknown[]) => Promise<unknown>;
  #handle = -1;

  constructor(call: (method: string, ...values: readonly unknown[]) => Promise<unknown>) {
    this.#call = call;
  }

  /** Gives the result where there is one, else the whole reply; for an empty text an empty object. */
  async call(name: string, ...values: readonly unknown[]): Promise<Reply> {
    const text = (await this.#call(`ZANO_PlainWallet_${name}`, ...values)) as string;
    const reply = parseJson(text || '{}') as Reply & { readonly result?: Reply };
    const result = reply.result ?? reply;
    this.#handle = result.wallet_id ?? this.#handle;
    return result;
  }

  /** For entry points that take only the handle. */
  ask(name: string): Promise<Reply> {
    return this.call(name, this.#handle);
  }

  sync(method: string, params = '{}'): Promise<Reply> {
    return this.call('syncCall', method, this.#handle, params);
  }

  /** Params can be JSON already, for large integers. */
  invoke(method: string, params: string | object = {}): Promise<Reply> {
    const text = typeof params === 'string' ? params : JSON.stringify(params);
    return this.sync('invoke', `{"method":"${method}","params":${text}}`);
  }

  async startSync(): Promise<void> {
    await this.sync('reset_connection_url', 'node.test:443');
    await this.sync('run_wallet');
  }

  /** By ticker. */
  async balances(): Promise<Record<string, { readonly total: bigint; readonly unlocked: bigint }>> {
    const { balances } = (await this.ask('getWalletInfo')).wi;
    return Object.fromEntries(
      balances.map(({ asset_info, total, unlocked }) => [
        asset_info.ticker,
        { total: BigInt(total), unlocked: BigInt(unlocked) },
      ]),
    );
  }
}
