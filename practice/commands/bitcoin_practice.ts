/*
 * Builds the practice chains of Bitcoin and Bitcoin Cash from one function, which differ in name,
 * ticker, rules and port. Each has two sides that run in different processes: `serve` keeps a
 * chain in memory behind an Electrum server, and `fund`, `pay` and `received` reach it over the
 * network with methods that start with "practice.". Both sides have to agree on the names of these
 * methods and on the order of their parameters.
 */
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { ElectrumServer } from '../bitcoin/electrum_server';
import { bitcoinCashRules } from '../bitcoin/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../bitcoin/local_chain/bitcoin_rules';
import type { ChainRules } from '../bitcoin/local_chain/chain_rules';
import { LocalChain } from '../bitcoin/local_chain/local_chain';
import { askElectrum } from './ask_electrum';
import { localPortIn } from './local_port_in';
import type { PracticeChain, PracticeOrder } from './practice_chain';
import { readReceived } from './read_received';
import { servePracticeNode } from './serve_practice_node';

/**
 * This runs before the two constants below have values. That works because only the methods read
 * them, later; reading them in the body of `practiceOf` itself would throw.
 */
export const bitcoinPractice = practiceOf('Bitcoin', 'BTC', bitcoinRules, 21_001);
export const bitcoinCashPractice = practiceOf('Bitcoin Cash', 'BCH', bitcoinCashRules, 21_002);

const blockTimeMs = 10_000;
/**
 * 21 million coins of 100,000,000 satoshis each.
 */
const mostSatoshis = 2_100_000_000_000_000n;

function practiceOf(name: string, coinTicker: string, rules: ChainRules, usualPort: number): PracticeChain {
  const setting = `${coinTicker}_NODES`;

  // The first of the details is the ticker, in any case of letters. Without one the chain's own
  // coin is meant.
  const ask = async (method: string, { address, amount, details: [ticker = coinTicker] }: PracticeOrder) => {
    if (ticker.toUpperCase() !== coinTicker) {
      throw new EngineRefusal(`There is no "${ticker}" on the chain of ${name}.`);
    }
    const satoshis = decimalToAtomic(amount, 8);
    // Refuses zero as well as text that gives no amount. "1.5" becomes 150000000n and passes.
    if (!satoshis || satoshis > mostSatoshis) {
      throw new EngineRefusal(`"${amount}" is not an amount of ${coinTicker}.`);
    }
    // The amount travels as decimal text, because JSON can't hold a bigint; `pay` in `serve` turns
    // it back with BigInt.
    const txId = await askElectrum(await localPortIn(setting, usualPort), method, [address, `${satoshis}`]);
    return { ticker: coinTicker, txId: String(txId) };
  };

  return {
    knows: (address) => rules.scriptOf(address) !== null,
    fund: (order) => ask('practice.fund', order),
    pay: (order) => ask('practice.pay', order),

    async received(address) {
      return readReceived(
        await askElectrum(await localPortIn(setting, usualPort), 'practice.received', [address]),
      );
    },

    async serve(port = usualPort) {
      const chain = new LocalChain(rules);
      const node = new ElectrumServer(chain);
      const pay = (params: unknown) => {
        const [address, satoshis] = params as [string, string];
        return chain.pay(address, BigInt(satoshis));
      };
      node.methods['practice.pay'] = pay;
      node.methods['practice.received'] = (params) => chain.received((params as [string])[0]);
      // Mines at once, so that the coins don't wait for the timer. A plain payment stays
      // unconfirmed until the next block.
      node.methods['practice.fund'] = (params) => {
        const id = pay(params);
        chain.mine();
        return id;
      };
      // The timer also keeps blocks coming while nobody asks for anything.
      setInterval(() => chain.mine(), blockTimeMs);
      await servePracticeNode(node, port, {
        greeting: `A ${name} node listens. Its chain is its own, and ends with it.`,
        settings: [setting],
        troubles: {
          behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
          forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
          refusing: {
            means: 'refuses all payments',
            changes: { refusal: 'this node is set to refuse everything' },
          },
          mute: {
            means: 'takes payments and never says so',
            changes: { breaks: { method: 'blockchain.transaction.broadcast', when: 'done' } },
          },
          lying: { means: 'says that payments brought more than they did', changes: { lie: 'transactions' } },
        },
        events: {
          block: {
            means: 'the next block is there at once',
            run() {
              chain.mine();
              return `Block ${chain.height} is there.`;
            },
          },
          replace: {
            means: 'other blocks take the place of the last two',
            // The count has to agree with the "two" in both texts.
            run() {
              chain.replaceBlocks(2);
              return 'Other blocks took the place of the last two. Their payments wait for the next one.';
            },
          },
          forget: {
            means: 'payments that wait for a block are gone',
            run() {
              chain.forgetUnconfirmed();
              return 'All payments that waited for a block are forgotten.';
            },
          },
        },
      });
    },
  };
}
