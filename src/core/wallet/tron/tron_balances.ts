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
  #isActivated: boolean | null = null;
  #movedAt: number | null = null;
  #moves = 0;

  constructor(parts: AccountBalancesParts<TronNode>) {
    super(parts);
    this.#clock = parts.clock;
  }

  /** Null until the account was read. */
  get isActivated(): boolean | null {
    return this.#isActivated;
  }

  /** When one of them last changed, by the clock that only grows. */
  get movedAt(): number | null {
    return this.#movedAt;
  }

  /** How often any of them has changed. */
  get moves(): number {
    return this.#moves;
  }

  /** Takes in what a payment has learned of the account on its way. */
  apply(account: TronAccountState): void {
    this.#isActivated = account.isActivated;
    this.replace(this.#with(account, null));
  }

  protected async read(node: TronNode, address: string, tokens: readonly Asset[]): Promise<BalanceMap> {
    const rpc = await node.onMainnet();
    const [account, amounts] = await Promise.all([
      readTronAccount(rpc, address),
      this.amountsOf(tokens, (token) => readTokenAmount(rpc, address, token)),
    ]);
    this.#isActivated = account.isActivated;
    return this.#with(account, amounts);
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

  /** Tokens without a new amount keep their old one. */
  #with({ balanceSun }: TronAccountState, amounts: TokenAmounts | null): BalanceMap {
    const known = [...(this.latest ?? [])].filter(([id]) => id !== trx.id);
    const tokens = amounts ? [...amounts].map(([asset, amount]) => balanceOf(asset, amount)) : known;
    return new Map([balanceOf(trx, balanceSun), ...tokens]);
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
