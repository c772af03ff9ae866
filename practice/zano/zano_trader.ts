/*
 * Takes the other side of a swap that a wallet proposes. The terms are read from the proposal and
 * compared with the agreed ones, then the coins to give are minted to the trader's own address.
 * The swap is drafted with those coins, signed and submitted. This order matters: a refused
 * proposal leaves the ledger untouched, and the draft needs coins that exist.
 */
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { coinsOf } from '../../host/engines/zano/coins_of';
import { type Ledger, unlockConfirmations } from '../../host/engines/zano/ledger';
import { draftSwap, readTerms } from '../../host/engines/zano/methods/ionic_swap';
import { signTransaction } from '../../host/engines/zano/signed_transaction';
import { spendCoins } from '../../host/engines/zano/spend_coins';
import { readSwapOffer } from '../../host/engines/zano/swap_offer';
import type { Amount } from '../../host/engines/zano/transaction';
import { type WalletKeys, walletKeysOf } from '../../host/engines/zano/wallet_keys';

interface TradeTerms {
  /** What the other side gives. */
  readonly takes: Amount;
  readonly gives: Amount;
}

/** A wallet on the practice ledger that swaps with everybody. What it gives is made out of nothing. */
export class ZanoTrader {
  readonly #ledger: Ledger;
  readonly #keys: WalletKeys;

  constructor(ledger: Ledger, secret: Uint8Array) {
    this.#ledger = ledger;
    this.#keys = walletKeysOf(secret);
  }

  get address(): string {
    return this.#keys.address;
  }

  /** Both sides move in one transaction, whose id this gives. Refuses a proposal with other terms. */
  async accept(rawProposalHex: string, { gives, takes }: TradeTerms): Promise<string> {
    // The trader finalizes the swap, so what goes to the finalizer is what it takes, and what goes
    // to the initiator is what it gives.
    const { toFinalizer, toInitiator } = readTerms(readSwapOffer(rawProposalHex).proposal);
    if (!isJust(toFinalizer, takes) || !isJust(toInitiator, gives)) {
      throw new EngineRefusal('The proposal is not what was offered');
    }
    const { address: owner } = this;
    await this.#ledger.submit({ inputs: [], outputs: [{ owner, ...gives }] }, unlockConfirmations);
    // Reads the ledger anew on each call, so that the coins minted just before are among them.
    const all = async (address: string) => {
      const height = await this.#ledger.height();
      return coinsOf(address, this.#ledger.transactionsOf(address), height);
    };
    // The part of a wallet that drafting a swap needs. It spends from the trader's own coins.
    const wallet = {
      keys: this.#keys,
      coinsOf: all,
      spend: async (amounts: readonly Amount[]) => spendCoins(await all(owner), amounts),
    };
    const swap = await draftSwap(wallet, { hex_raw_proposal: rawProposalHex });
    return this.#ledger.submit(signTransaction(swap, this.#keys).request);
  }
}

/**
 * Exactly one amount will do. An empty list fails because there is no first, and two amounts of 5
 * don't pass for one of 10.
 */
function isJust(amounts: readonly Amount[], { amount, assetId }: Amount): boolean {
  const [first, ...others] = amounts;
  return others.length === 0 && first?.amount === amount && first.assetId === assetId;
}
