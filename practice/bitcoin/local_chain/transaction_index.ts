import { createHash } from 'node:crypto';
import type { Output } from '@bitauth/libauth';
import type { ChainTransaction } from './chain_rules';

interface KnownTransaction {
  readonly transaction: ChainTransaction;
  /** Null while it waits for a block. */
  readonly height: number | null;
}

/** Transactions by id, by the scripts that they pay or spend from, and by the coins that they spend. */
export class TransactionIndex {
  /** What came first stands first, so that nothing stands before the coins that it spends. */
  readonly #known = new Map<string, KnownTransaction>();
  readonly #byScript = new Map<string, Set<string>>();
  readonly #byOutpoint = new Map<string, string>();

  get(id: string): ChainTransaction | null {
    return this.#known.get(id)?.transaction ?? null;
  }

  /** 0 when it waits for a block, -1 when a coin that it spends waits too. */
  heightOf(id: string): number {
    const known = this.#known.get(id);
    const waitsTwice = () =>
      known?.transaction.inputs.some((outpoint) => this.#known.get(parentOf(outpoint))?.height === null);
    return known?.height ?? (waitsTwice() ? -1 : 0);
  }

  coinAt(outpoint: string): Output | null {
    const parent = parentOf(outpoint);
    return this.get(parent)?.outputs[Number(outpoint.slice(parent.length + 1))] ?? null;
  }

  /** A stranger's coin is known to nobody: the fee counts as 1 satoshi a byte. */
  feeOf(id: string): bigint {
    const { inputs = [], outputs = [], size = 0 } = this.get(id) ?? {};
    const coins = inputs.flatMap((outpoint) => this.coinAt(outpoint) ?? []);
    return coins.length < inputs.length ? BigInt(size) : sumOf(coins) - sumOf(outputs);
  }

  spenderOf(outpoint: string): string | null {
    return this.#byOutpoint.get(outpoint) ?? null;
  }

  touching(scriptHash: string): string[] {
    return [...(this.#byScript.get(scriptHash) ?? [])];
  }

  waiting(): string[] {
    return [...this.#known].flatMap(([id, { height }]) => (height === null ? [id] : []));
  }

  add(transaction: ChainTransaction): void {
    this.#known.set(transaction.id, { transaction, height: null });
    for (const scriptHash of this.#scriptsOf(transaction)) {
      this.#byScript.set(scriptHash, (this.#byScript.get(scriptHash) ?? new Set()).add(transaction.id));
    }
    for (const outpoint of transaction.inputs) {
      this.#byOutpoint.set(outpoint, transaction.id);
    }
  }

  /** Puts transactions into a block, or with null out of it. */
  place(ids: Iterable<string>, height: number | null): void {
    for (const id of ids) {
      const transaction = this.get(id);
      if (transaction) {
        this.#known.set(id, { transaction, height });
      }
    }
  }

  /** With all that spends its coins. */
  forget(id: string): void {
    const transaction = this.get(id);
    if (!transaction) {
      return;
    }
    for (const index of transaction.outputs.keys()) {
      this.forget(this.spenderOf(`${id}:${index}`) ?? '');
    }
    for (const scriptHash of this.#scriptsOf(transaction)) {
      this.#byScript.get(scriptHash)?.delete(id);
    }
    for (const outpoint of transaction.inputs) {
      this.#byOutpoint.delete(outpoint);
    }
    this.#known.delete(id);
  }

  #scriptsOf({ inputs, outputs }: ChainTransaction): Set<string> {
    const coins = [...outputs, ...inputs.flatMap((outpoint) => this.coinAt(outpoint) ?? [])];
    return new Set(coins.map(scriptHashOf));
  }
}

export function sumOf(coins: readonly Output[]): bigint {
  return coins.reduce((sum, { valueSatoshis }) => sum + valueSatoshis, 0n);
}

/** How Electrum's servers name the script of a coin. */
export function scriptHashOf({ lockingBytecode }: Output): string {
  return createHash('sha256').update(lockingBytecode).digest().reverse().toString('hex');
}

function parentOf(outpoint: string): string {
  return outpoint.slice(0, outpoint.indexOf(':'));
}
