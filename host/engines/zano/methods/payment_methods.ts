/*
 * Maps the calls that move money to the wallet. Each spending method has a draft function that
 * turns parameters into a request; the same table serves the calls that draft and submit at once
 * and `build_transaction`, which signs and gives the blob back for a later `send_transaction`. A
 * new spending method therefore needs one entry in `drafts` to work both ways.
 */
import type { JsonObject } from '#/core/utils/json_object';
import {
  type ZanoPaymentMethods,
  type ZanoSpendingMethod,
  zanoSpendingMethods,
} from '#/platform/engines/zano_calls';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { amountIn, objectIn, textIn, textsIn } from '../read_params';
import type { TransactionRequest } from '../transaction';
import { draftBurn } from './burn_asset';
import { draftSwap } from './ionic_swap';
import { draftAlias } from './register_alias';
import { draftTransfer } from './transfer';

type Draft = (wallet: PracticeWallet, params: JsonObject) => Promise<TransactionRequest>;
type Answer<Method extends keyof ZanoPaymentMethods> = ReturnType<ZanoPaymentMethods[Method]>;

const drafts: Readonly<Record<ZanoSpendingMethod, Draft>> = {
  transfer: draftTransfer,
  register_alias: draftAlias,
  burn_asset: draftBurn,
  ionic_swap_accept_proposal: draftSwap,
};

/**
 * The id of the transaction is returned under a key that differs by method, which
 * `zanoSpendingMethods` holds.
 */
const inOneStep = Object.fromEntries(
  Object.entries(drafts).map(([method, draft]) => [
    method,
    async (wallet: PracticeWallet, params: JsonObject) => ({
      [zanoSpendingMethods[method as ZanoSpendingMethod]]: await wallet.submit(await draft(wallet, params)),
    }),
  ]),
);

/** All that moves money. */
export const paymentMethods = {
  ...inOneStep,
  async build_transaction(wallet: PracticeWallet, params: JsonObject): Promise<Answer<'build_transaction'>> {
    const method = textIn(params, 'method');
    // `hasOwn` also keeps out names that every object inherits, such as `toString`.
    if (!Object.hasOwn(drafts, method)) {
      throw new EngineRefusal(`"${method}" costs nothing`);
    }
    const draft = drafts[method as ZanoSpendingMethod];
    const { blob, request } = wallet.sign(await draft(wallet, objectIn(params, 'params')));
    return { tx_id: request.id, tx_blob: blob, fee: request.fee ?? 0n };
  },
  send_transaction: (
    wallet: PracticeWallet,
    params: JsonObject,
    askedAt: number,
  ): Promise<Answer<'send_transaction'>> => {
    // Asks whether the limit is there, not whether it is truthy, since 0 is a limit too. The time
    // runs from the asking, so a wait before this call uses it up: asked at 1000 with 100 allowed,
    // it ends at 1100.
    const isLimited = params.within_ms !== undefined;
    const until = isLimited ? askedAt + Number(amountIn(params, 'within_ms')) : Number.POSITIVE_INFINITY;
    return wallet.send(textIn(params, 'tx_blob'), until);
  },
  keep_transactions: (wallet: PracticeWallet, params: JsonObject): Answer<'keep_transactions'> => ({
    tx_ids: wallet.keepOnly(textsIn(params, 'tx_blobs'), textsIn(params, 'given_up_blobs')),
  }),
  get_transaction_states: (
    wallet: PracticeWallet,
    params: JsonObject,
  ): Promise<Answer<'get_transaction_states'>> => wallet.statesOf(textsIn(params, 'tx_ids')),
};
