import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import { decodeAbiUint } from '../accounts/abi_answers';
import { AccountBalances, type AccountBalancesParts, type BalanceMap } from '../accounts/account_balances';
import { trc20BalanceOfData } from './trc20_call_data';
import { readTronAccount, type TronAccountState } from './tron_account_state';
import { constantCall } from './tron_constant_call';
import type { TronNode } from './tron_node';
import type { TronRpc } from './tron_rpc_client';
import { TronRpcException } from './tron_rpc_exception';
import { tronTokenContractOf } from './tron_token_asset_id';

type TokenAmounts = ReadonlyMap<Asset, bigint>;

const trx = nativeAsset(CoinType.tron);

export class TronBalances extends AccountBalances<TronNode> {
  readonly #clock: DeviceClock;
  /** As it was last told, and for which question. */
  #account: { readonly state: TronAccountState; readonly from: number } | null = null;
  #asked = 0;
  #movedAt: number | null = null;
  #moves = 0;

  constructor(parts: AccountBalancesParts<TronNode>) {
    super(parts);
    this.#clock = parts.clock;
  }

  /** Null until the account was read. */
  get isActivated(): boolean | null {
    return this.#account?.state.isActivated ?? null;
  }

  /** When one of them last changed, by the clock that only grows. */
  get movedAt(): number | null {
    return this.#movedAt;
  }

  /** How often any of them has changed. */
  get moves(): number {
    return this.#moves;
  }

  /** For payments. What they learn of the account on their way shows at once. */
  async readAccount(rpc: TronRpc, address: string): Promise<TronAccountState> {
    const state = await this.#ask(rpc, address);
    this.replace(this.#with(null));
    return state;
  }

  protected async read(node: TronNode, address: string, tokens: readonly Asset[]): Promise<BalanceMap> {
    const rpc = await node.onMainnet();
    const [, amounts] = await Promise.all([
      this.#ask(rpc, address),
      this.amountsOf(tokens, (token) => readTokenAmount(rpc, address, token)),
    ]);
    return this.#with(amounts);
  }

  protected override replace(balances: BalanceMap): void {
    const before = this.latest;
    super.replace(balances);
    const hasMoved =
      before &&
      (before.size !== balances.size ||
        [...balances].some(([id, { total }]) => before.get(id)?.total !== total));
    if (hasMoved) {
      this.#movedAt = this.#clock.elapsed();
      this.#moves += 1;
    }
  }

  /** Of two answers the one counts that was asked for later: a pass and a payment can ask at the same time. */
  async #ask(rpc: TronRpc, address: string): Promise<TronAccountState> {
    this.#asked += 1;
    const from = this.#asked;
    const state = await readTronAccount(rpc, address);
    if (from > (this.#account?.from ?? 0)) {
      this.#account = { state, from };
    }
    return state;
  }

  /** Tokens without a new amount keep their old one. */
  #with(amounts: TokenAmounts | null): BalanceMap {
    const sun = this.#account?.state.balanceSun ?? 0n;
    const known = [...(this.latest ?? [])].filter(([id]) => id !== trx.id);
    const tokens = amounts ? [...amounts].map(([asset, amount]) => balanceOf(asset, amount)) : known;
    return new Map([balanceOf(trx, sun), ...tokens]);
  }
}

function balanceOf(asset: Asset, total: bigint): [string, AssetBalance] {
  return [asset.id, new AssetBalance({ asset, total, unlocked: total })];
}

/** Null when the contract has no answer. */
async function readTokenAmount(rpc: TronRpc, owner: string, { id }: Asset): Promise<bigint | null> {
  const contract = tronTokenContractOf(id);
  if (contract === null) {
    return null;
  }
  const question = { contract, data: trc20BalanceOfData(owner), callValue: 0n };
  const { isReverted, message, resultHex } = await constantCall(rpc, owner, question);
  if (isReverted && BroadcastUncertainException.looksLikeTimeout(message ?? '')) {
    throw new TronRpcException(`${message}`); // The node was too busy to run it.
  }
  return isReverted ? null : decodeAbiUint(resultHex);
}
