/*
 * Answers the RPC calls about epochs, validators and stake rewards. The methods read the view at
 * the time of each call, so their answers move with the node's slot. Votes and commissions follow
 * the state of the validators and rewards come from what was paid, while activated stake, credits
 * and transaction counts are fixed figures.
 */
import type { Address } from '@solana/kit';
import { RpcError, type RpcMethods } from '../servers/json_rpc';
import { epochAt, slotsPerEpoch } from './chain_figures';
import { listIn, optionsIn, textsIn } from './rpc_params';
import type { SolanaView } from './solana_view';
import type { Validator } from './validators';

/** What the runtime's own program demands. */
const minimumDelegation = 1_000_000_000;
const sampleSeconds = 60;
/**
 * With 60 seconds to a sample, a slot takes 400 ms.
 */
const slotsPerSample = 150;

/** What those who stake want to know. */
export function stakingMethods(view: SolanaView): RpcMethods {
  // A commission of 550 is told as 5 whole percent and as 550 basis points. A late validator's
  // last vote lies 1000 slots back, a voting one's just 1.
  const describe = ({ commission, status, vote }: Validator) => ({
    votePubkey: vote,
    nodePubkey: vote,
    activatedStake: 10n ** 15n,
    epochVoteAccount: true,
    epochCredits: [[epochAt(view.slot), 16_000_000, 10_000_000]],
    commission: Math.floor(commission / 100),
    inflationRewardsCommissionBps: commission,
    lastVote: status === 'voting' ? view.slot - 1 : view.slot - 1000,
    rootSlot: status === 'voting' ? view.slot - 32 : view.slot - 1032,
  });
  return {
    getEpochInfo: () => ({
      absoluteSlot: view.slot,
      blockHeight: view.blockHeight,
      epoch: epochAt(view.slot),
      slotIndex: view.slot % slotsPerEpoch,
      slotsInEpoch: slotsPerEpoch,
      transactionCount: null,
    }),
    getInflationReward(params) {
      const [addresses, options] = listIn(params);
      const { epoch } = optionsIn(options);
      // Rewards exist only for epochs that are over: during epoch 5, asking for 5 is refused and
      // asking for 4 is answered.
      if (Number(epoch) >= epochAt(view.slot)) {
        throw new RpcError(-32004, `Block not available for slot ${(Number(epoch) + 1) * slotsPerEpoch}`);
      }
      // Answers keep the order of the addresses, with null for an account that earned nothing, so
      // callers can match them by position.
      return textsIn<Address>(addresses).map((address) => {
        const reward = view.rewardsOf(Number(epoch)).get(address);
        return reward ? { ...reward, epoch } : null;
      });
    },
    getRecentPerformanceSamples: (params) =>
      Array.from({ length: Number(listIn(params)[0]) }, (_, index) => ({
        slot: view.slot - index * slotsPerSample,
        numSlots: slotsPerSample,
        numTransactions: 200_000,
        numNonVoteTransactions: 100_000,
        samplePeriodSecs: sampleSeconds,
      })),
    getStakeMinimumDelegation: () => view.inContext(minimumDelegation),
    getVoteAccounts(params) {
      const { votePubkey } = optionsIn(listIn(params ?? [])[0]);
      const asked = view.validators.filter(({ vote }) => votePubkey === undefined || votePubkey === vote);
      const withStatus = (wanted: Validator['status']) =>
        asked.filter(({ status }) => status === wanted).map(describe);
      // A validator that is 'gone' has neither status and so appears in neither list.
      return { current: withStatus('voting'), delinquent: withStatus('late') };
    },
  };
}
