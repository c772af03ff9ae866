import type { Asset } from '../../assets/asset';
import { AccountBalances, type BalanceMap } from '../accounts/account_balances';
import type { EvmNode } from './evm_node';
import { readEvmBalances } from './read_evm_balances';

export class EvmBalances extends AccountBalances<EvmNode> {
  protected async read(node: EvmNode, address: string, tokens: readonly Asset[]): Promise<BalanceMap> {
    return readEvmBalances(await node.onMainnet(), {
      address,
      amountsOf: (ask) => this.amountsOf(tokens, ask),
    });
  }
}
