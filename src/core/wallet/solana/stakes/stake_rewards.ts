import { jsonMember } from '../../../utils/json_member';
import { firstAnswer } from '../rpc/first_answer';
import { integerOrNull, listOf } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import type { SolanaStakeAccount } from '../state/solana_stake_account';

/** Asks for what the stakes earned: once in an epoch, and again when there is another stake. */
export class StakeRewards {
  readonly #access: SolanaAccess;
  #asked: ReadonlySet<string> = new Set();

  constructor(access: SolanaAccess) {
    this.#access = access;
  }

  /** What each earned in `epoch`. Null when what is known of it stays, also because nobody answers. */
  async read(
    rpc: SolanaRpc,
    accounts: ReadonlyMap<string, SolanaStakeAccount>,
    epoch: number,
  ): Promise<ReadonlyMap<string, bigint> | null> {
    // A stake earns nothing in the epoch in which it starts.
    const earning = [...accounts.values()].filter(({ from }) => from !== null && from < epoch);
    const addresses = earning.map(({ address }) => address);
    if (
      this.#access.state().rewardsEpoch === epoch &&
      addresses.every((address) => this.#asked.has(address))
    ) {
      return null;
    }
    if (addresses.length === 0) {
      return new Map();
    }
    return firstAnswer(this.#access, rpc, 'Solana rewards', async (source) => {
      const rewards = listOf(await source.request('getInflationReward', [addresses, { epoch }]));
      this.#asked = new Set(addresses);
      return new Map(
        addresses.flatMap((address, place) => {
          const amount = integerOrNull(jsonMember(rewards[place], 'amount')) ?? 0n;
          return amount > 0n ? [[address, amount] as const] : [];
        }),
      );
    });
  }
}
