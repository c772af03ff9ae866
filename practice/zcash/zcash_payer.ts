/*
 * Lets a service receive and send coins on the ledger that the practice wallets share. An address
 * is taken apart into its receivers, and the payments to each are looked up separately and joined
 * into one list.
 */
import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import type { Ledger } from '../../host/engines/zcash/ledger';
import { outputFor } from '../../host/engines/zcash/output_for';
import type { PayingChain, ReceivedPayment } from '../services/paying_chain';

/** A service on the ledger of the practice wallets. */
export class ZcashPayer implements PayingChain {
  readonly #ledger: Ledger;

  constructor(ledger: Ledger) {
    this.#ledger = ledger;
  }

  async received(address: string): Promise<ReceivedPayment[]> {
    // Kinds of receivers that the address lacks are null and dropped. An address that can't be
    // parsed has no owners, so its list of payments is empty.
    const owners = Object.values(parseZcashAddress(address)?.receivers ?? {}).filter((one) => one !== null);
    // So that the practice command pays it too.
    await this.#ledger.addWallet(owners);
    const tip = await this.#ledger.height();
    // Each matching output is a payment of its own, so one transaction that pays two receivers is
    // listed twice with the same id. The list goes by receiver, not by height.
    return owners.flatMap((receiver) =>
      this.#ledger.transactionsOf(receiver).flatMap(({ height, id, outputs }) =>
        outputs
          .filter(({ owner }) => owner === receiver)
          .map(({ amount }) => ({
            txId: id,
            contract: null,
            amount,
            confirmations: Math.max(tip - height + 1, 0),
          })),
      ),
    );
  }

  pay(address: string, amount: bigint): Promise<string> {
    // Nothing is spent for this: without inputs, the amount is new on the ledger.
    return this.#ledger.submit({ inputs: [], outputs: [outputFor({ address, amount, memo: '' }, 3)] });
  }
}
