/*
 * Turns payments into the bridge's contracts on Ethereum and Tron into orders that pay out on
 * Zano. A wallet seals its note with the public key; look then puts the contracts, reads their
 * deposits and opens each new note to learn the payout address, asset and amount. The deposit
 * exists before its order does, so the order starts with its amount and its payment known.
 */
import { verifiedAssets } from '#/core/assets/verified_assets';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { ContractChain } from '../../services/contract_chain';
import { swapSideOf } from '../swap_side';
import { unlessAway } from '../unless_away';
import { BridgeContracts, type ContractDeposit } from './bridge_contracts';
import type { BridgeEstimates } from './bridge_estimates';
import type { BridgeParts } from './bridge_parts';
import { amountOf } from './bridge_prices';
import { NoteKeys } from './note_keys';

type ChainName = 'ethereum' | 'tron';
export type ContractChains = Readonly<Partial<Record<ChainName, ContractChain>>>;

/** What wallets pay into the contracts, with a sealed note that says whom to pay on Zano. */
export class ContractDeposits {
  readonly contracts: Readonly<Partial<Record<ChainName, BridgeContracts>>>;
  /**
   * One key pair for the life of this object. A note sealed for another pair opens as null and
   * leads to no order.
   */
  readonly #keys = new NoteKeys();
  readonly #parts: BridgeParts;
  readonly #estimates: BridgeEstimates;
  readonly #seen = new Set<string>();

  constructor(parts: BridgeParts, estimates: BridgeEstimates, { ethereum, tron }: ContractChains) {
    this.#parts = parts;
    this.#estimates = estimates;
    this.contracts = {
      ...(ethereum && { ethereum: new BridgeContracts(ethereum, 'ethereum') }),
      ...(tron && { tron: new BridgeContracts(tron, 'tron') }),
    };
  }

  get publicKey(): string {
    return this.#keys.publicKey;
  }

  /** Puts the contracts where they are to be, and takes what came in since the last time. */
  async look({ isCertain = false } = {}): Promise<void> {
    for (const [name, contracts] of Object.entries(this.contracts)) {
      await unlessAway(async () => {
        await contracts.put(this.#parts.prices.dollarsFor('ETH'), isCertain);
        for (const deposit of await contracts.deposits()) {
          this.#take(deposit, name as ChainName);
        }
      });
    }
  }

  #take(deposit: ContractDeposit, chain: ChainName): void {
    const { amount, contract, envelope, txId } = deposit;
    if (this.#seen.has(txId)) {
      return;
    }
    // Marked before the note is opened, so an unreadable deposit is reported once and not at each
    // look.
    this.#seen.add(txId);
    const note = this.#keys.open(envelope);
    const from = depositedAsset(chain, contract);
    // Whatever is not ZANO counts as tdUSD, even a missing note, which the next check turns away.
    const to = CuratedSwapAssets.byKey(note?.destinationAsset === 'ZANO' ? 'ZANO:ZANO' : 'TDUSD:ZANO');
    if (!note || !from || !to) {
      this.#parts.tell(`${txId}: a deposit whose note nobody can read`);
      return;
    }
    const { chains, orders, prices } = this.#parts;
    const pair = { from, to };
    const floating = prices.output(amount, pair, true);
    // A signed price goes before the amount the note names. With a floating price of 1000, an
    // exact amount up to 1020 is kept, while 1021 or 0 gives way to 1000.
    const exact =
      this.#estimates.signedPrice(note.exactQuote)?.amountTo ?? amountOf(note.destinationAmount, to);
    // An exact amount that costs more than what came in is nobody's price.
    const due = exact > 0n && exact <= (floating * 102n) / 100n ? exact : floating;
    orders.add({
      id: String(note.uuid),
      from: swapSideOf(from, chains),
      to: swapSideOf(to, chains),
      depositAddress: this.contracts[chain]?.router ?? '',
      amount,
      amountTo: due,
      // Settled above from the amount that came in, so the argument is not needed.
      dueFor: () => due,
      payoutAddress: String(note.zanoAddress),
      expiresAt: Number.POSITIVE_INFINITY,
      findDeposit: async () => deposit,
    });
  }
}

function depositedAsset(chain: ChainName, contract: string | null): SwapAsset | null {
  const network = chain === 'tron' ? 'TRX' : 'ETH';
  // Contract addresses may differ in the case of their letters. For the chain's own coin the
  // contract is null and the token found here goes unused.
  const token = verifiedAssets.find((known) => known.contract?.toLowerCase() === contract?.toLowerCase());
  // Null on Tron gives TRX:TRX, and a USDT contract on Ethereum gives USDT:ETH.
  return CuratedSwapAssets.byKey(`${contract === null ? network : token?.ticker}:${network}`);
}
