/*
 * Offers Solana to the practice command from two sides. Funding, paying and ending an epoch are
 * questions to a node that already runs in another process, while serve is that node: it makes a
 * chain, adds a token unknown to the app, and answers until the process ends. PayingNode joins the
 * sides, since it takes the command's own methods beside those of Solana. The chain is one object
 * that the node, the typed events and the command's orders all change.
 */
import type { Address } from '@solana/kit';
import { extension } from '@solana-program/token-2022';
import { isValidSolanaAddress } from '#/core/address/codecs/is_valid_solana_address';
import { CoinType } from '#/core/coins/coin_type';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { SolanaChain } from '../solana/solana_chain';
import { SolanaNode } from '../solana/solana_node';
import { askJsonRpc } from './ask_json_rpc';
import { localPortIn } from './local_port_in';
import type { PracticeChain } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';
import { commandsOverNode, faultsOf, fillTokenOrder, isTokenOrder, tokensOf } from './token_orders';

const usualPort = 21_005;
/**
 * Both sides use this name: endPracticeEpoch asks for it, and PayingNode registers it.
 */
const endEpochMethod = 'practice_epoch';

const { assets, strangeToken } = tokensOf(CoinType.solana, 'Practice11111111111111111111111111111111111');

const chainOfTokens = {
  name: 'Solana',
  assets,
  mostAmount: 10n ** 17n,
  setting: 'SOL_NODES',
  usualPort,
};

export const solanaPractice: PracticeChain = {
  knows: isValidSolanaAddress,
  ...commandsOverNode(chainOfTokens),

  async serve(port = usualPort) {
    // The refusal comes before the chain is loaded or started.
    if (process.platform === 'win32') {
      throw new EngineRefusal("Solana's practice node doesn't run on Windows.");
    }
    const { SolanaChain } = await import('../solana/solana_chain');
    const chain = new SolanaChain();
    // The token is there before the node listens, so the app's first question can already find it.
    addStrangeToken(chain);
    chain.start();
    const node = new PayingNode(chain);
    await servePracticeNode(node, port, {
      greeting: `A Solana node listens. Its chain is its own, and ends with it.
A token that the app doesn't know lies at ${strangeToken.contract}.
It belongs to the newer token program, and keeps 1 % of each payment.`,
      settings: ['SOL_NODES', 'SOLANA_PROXY_URL'],
      troubles: {
        behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
        forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
        busy: {
          means: 'refuses questions, as one does that has too much to do',
          changes: { faults: faultsOf(['getAccountInfo', 'getMultipleAccounts'], { status: 429 }) },
        },
        mute: {
          means: 'takes payments and never says so',
          changes: { faults: faultsOf(['sendTransaction'], { losesAnswer: true }) },
        },
        lossy: { means: 'takes payments and forgets them', changes: { dropsTransactions: true } },
        quiet: { means: "doesn't tell when something changes", changes: { tellsNoChanges: true } },
        unsearched: {
          means: 'refuses to look for stakes',
          changes: { faults: faultsOf(['getProgramAccounts'], { status: 403 }) },
        },
      },
      events: {
        epoch: { means: 'the next epoch begins, for stakes', run: () => endEpoch(chain) },
        payday: {
          means: 'the network pays out rewards, and refuses changes of stakes; the same word ends it',
          // One word switches both ways, and the sentence is chosen after the switch, so it tells
          // the new state.
          run() {
            chain.isPayingRewards = !chain.isPayingRewards;
            return chain.isPayingRewards
              ? 'The network pays out rewards, and refuses all changes of stakes. The same word ends it.'
              : 'The network takes changes of stakes again.';
          },
        },
        strike: {
          means: 'no validator votes any more; the same word ends it',
          run() {
            // A single validator that doesn't vote counts as a strike. With two voting and one
            // late, the word makes all three vote; typed again, it makes all three late.
            const isOn = chain.validators.some(({ status }) => status !== 'voting');
            for (const validator of chain.validators) {
              validator.status = isOn ? 'voting' : 'late';
            }
            return isOn
              ? 'All validators vote again.'
              : 'No validator votes any more. The same word ends it.';
          },
        },
        hangup: {
          means: 'connections for live updates break',
          run() {
            // There may be no updates to break, and then nothing happens.
            node.updates?.break();
            return 'All connections for live updates are broken.';
          },
        },
      },
    });
  },
};

/** Asks the running practice node for the next epoch. */
export async function endPracticeEpoch(): Promise<void> {
  // The node that gets this runs in another process, so the epoch can't be ended by a call.
  await askJsonRpc(await localPortIn(chainOfTokens.setting, usualPort), endEpochMethod, []);
}

/**
 * Serves both the typed word "epoch" and the command's request. The number is read after the
 * change: if epoch 5 ends, the sentence names epoch 6.
 */
function endEpoch(chain: SolanaChain): string {
  chain.endEpoch();
  return `Epoch ${chain.epoch} has begun. Stakes that earned something in the last one have it.`;
}

function addStrangeToken(chain: SolanaChain): void {
  const mint = strangeToken.contract as Address;
  const authority = chain.stranger.address;
  // 100 basis points are 1 %, so a payment of 5000 atomic units loses 50 on its way. Amounts of
  // tokens stay below 2^64, and 1 % of that is far less than 2^63, so the maximum never cuts the
  // fee.
  const fee = { epoch: 0n, maximumFee: 2n ** 63n, transferFeeBasisPoints: 100 };
  // Older and newer fee are the same, so the epoch makes no difference to what is kept. The
  // metadata pointer names the mint itself, because name and symbol are stored there by the
  // TokenMetadata extension.
  chain.addToken(mint, {
    decimals: strangeToken.decimals,
    extensions: [
      extension('TransferFeeConfig', {
        transferFeeConfigAuthority: authority,
        withdrawWithheldAuthority: authority,
        withheldAmount: 0n,
        olderTransferFee: fee,
        newerTransferFee: fee,
      }),
      extension('MetadataPointer', { authority, metadataAddress: mint }),
      extension('TokenMetadata', {
        updateAuthority: authority,
        mint,
        name: strangeToken.name,
        symbol: strangeToken.ticker,
        uri: '',
        additionalMetadata: new Map(),
      }),
    ],
  });
}

/** Pays whom the command names, and ends epochs. */
class PayingNode extends SolanaNode {
  readonly #payer: SolanaChain;

  constructor(chain: SolanaChain) {
    super(null, chain);
    // The methods belong to the base class, so this has to follow super.
    this.methods[endEpochMethod] = () => endEpoch(chain);
    this.#payer = chain;
  }

  protected override answer(url: URL, body: string): unknown {
    // Orders of the command go to the chain directly, everything else to the usual node. That
    // includes the epoch method, which isTokenOrder doesn't list and which is found among the
    // methods.
    return isTokenOrder(this.nameOf(url, body)) ? fillTokenOrder(this.#payer, body) : super.answer(url, body);
  }
}
