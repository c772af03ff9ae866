/*
 * Lets a service receive and send coins on the ledger that the practice wallets share. Received
 * payments are worked out from the ledger's transactions on each call, so nothing is remembered
 * here. Paying is minting of the native asset: the transaction has outputs but no inputs.
 */
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { Ledger } from '../../host/engines/zano/ledger';
import type { PayingChain, ReceivedPayment } from '../services/paying_chain';

/** A service on the ledger of the practice wallets. Integrated addresses have the payments that carry their id. */
export class ZanoPayer implements PayingChain {
  readonly #ledger: Ledger;

  constructor(ledger: Ledger) {
    this.#ledger = ledger;
  }

  async received(text: string): Promise<ReceivedPayment[]> {
    // An integrated address is split into the plain address, which owns the outputs, and the id
    // that the transaction carries.
    const { address, paymentId } = read(text);
    // So that the practice command pays it too.
    await this.#ledger.addWallet([address]);
    const tip = await this.#ledger.height();
    // An empty id lets all transactions of the address through. Outputs of its own transactions
    // are skipped, since change isn't income. A payment in the block at the tip has 1
    // confirmation, and one above the tip has 0 and not a negative number.
    return this.#ledger
      .transactionsOf(address)
      .filter((transaction) => paymentId === '' || transaction.paymentId === paymentId)
      .flatMap(({ height, id, outputs, payer }) =>
        outputs
          .filter(({ owner }) => owner === address && payer !== address)
          .map(({ amount, assetId }) => ({
            txId: id,
            contract: assetId === zanoAssetId ? null : assetId,
            amount,
            ...(payer !== null && { payer }),
            confirmations: Math.max(tip - height + 1, 0),
          })),
      );
  }

  pay(address: string, amount: bigint): Promise<string> {
    return this.mint(zanoAssetId, address, amount);
  }

  mint(assetId: string, text: string, amount: bigint): Promise<string> {
    const { address: owner, paymentId } = read(text);
    const outputs = [{ owner, assetId, amount }];
    // The id belongs to the whole transaction and not to the output, which is where the filter for
    // received payments looks for it.
    return this.#ledger.submit({ inputs: [], outputs, paymentId, fee: ZanoProtocol.feeAtomic });
  }
}

function read(text: string) {
  const address = readPracticeAddress(text);
  if (!address) {
    throw new EngineRefusal(`"${text}" is not the address of a practice wallet`);
  }
  return address;
}
