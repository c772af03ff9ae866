/*
 * Answers what pages ask of a Tron wallet, from its address to signatures and new tokens. A
 * request passes `dispatch`, where each stage demands more than the one before, and then reaches
 * `#act`. A transaction is decoded, looked up on the chain and priced before the person is asked,
 * and signed after that. Orders that were signed stay in the bridge, so that a later one like them
 * is shown as repeated. The functions at the end read contracts and turn an intent into the order
 * that this comparison uses.
 */
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { failureOf } from '#/core/error/failure_of';
import { TransactionFailure } from '#/core/error/transaction_errors';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { bare, trc20AllowanceData, trc20BalanceOfData } from '#/core/wallet/tron/trc20_call_data';
import { tronTokenContractOf } from '#/core/wallet/tron/tron_token_asset_id';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { withTimeLimit } from '#/toolkit/timers';
import { ApprovedPayments, callOrder, type PageOrder, paymentOrder } from '../frame/approved_payments';
import { askWallet, walletErrorOf } from '../frame/ask_wallet';
import type { DappCaller } from '../frame/dapp_caller';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { hasPaidLately } from '../frame/has_paid_lately';
import { ProviderBridge, type ProviderBridgeParts } from '../frame/provider_bridge';
import { DappMessageRequest, DappTokenRequest } from '../frame/provider_requests';
import { readableMessageOf } from '../frame/readable_message';
import { requireThisChain } from '../frame/require_this_chain';
import type { ContractReader } from '../tokens/contract_reader';
import { tokenAmountText } from '../tokens/may_name_collectible';
import { isTokenIntent, mainIntentOf, type TokenApproval } from '../tokens/token_intent';
import { withDoubts } from '../tokens/with_doubts';
import { withEarlierAllowance } from '../tokens/with_earlier_allowance';
import { withTrueDecimals } from '../tokens/with_true_decimals';
import { decodeTronDappTransaction, type TronDappTransaction } from './decode_tron_dapp_transaction';
import { readWatchedTrc20 } from './read_watched_trc20';
import { tronDappHistoryRow, tronPaymentIn } from './tron_dapp_history_row';
import { TronDappTxRefusal, tronRefusalAnswer } from './tron_dapp_tx_refusal';
import type { TronCall, TronDappWallet } from './tron_dapp_wallet';
import { tronMessageBytes } from './tron_message_bytes';
import { type TronPrompter, TronTransactionApproval } from './tron_requests';
import type { TronTxIntent } from './tron_tx_intent';

/** The main network, as pages write it. */
export const tronChainId = '0x2b6653dc';

/** The wallet gives a node that has stumbled three seconds before it asks again. */
const longestReadMs = 5_000;

/** They sign what nobody can read, or what Tron doesn't have. */
const refusedMethods = new Set([
  'tron_signMessage',
  'tron_multiSign',
  'tron_signTypedData',
  'eth_sign',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
  'eth_sendTransaction',
  'eth_signTransaction',
]);

interface TronBridgeParts extends ProviderBridgeParts {
  /**
   * The time for decoding, for the search for recent payments and for the expiry while a question
   * is open all comes from here, so a test can move it.
   */
  readonly clock: Pick<DeviceClock, 'now'>;
  /** Those that the wallet knows. */
  readonly tokens: () => readonly Asset[];
  readonly addToken: (token: Asset) => Promise<void>;
}

/** The wallet's side of what Tron's web apps ask. It signs; pages send what they got signed themselves. */
export class TronProviderBridge extends ProviderBridge<TronDappWallet, TronPrompter> {
  readonly #parts: TronBridgeParts;
  /**
   * Grows when a signature has been given, not when a question was shown, and lasts as long as the
   * bridge.
   */
  readonly #approved = new ApprovedPayments();

  constructor(parts: TronBridgeParts) {
    super(parts, { name: 'TRON', permission: 'tron_accounts', tellsOfDisconnect: true });
    this.#parts = parts;
  }

  /**
   * The coin alone decides, so the cast holds as long as each wallet with this coin has all that
   * `TronDappWallet` lists.
   */
  protected override walletIn(wallet: WalletBase): TronDappWallet | null {
    return wallet.coin === CoinType.tron ? (wallet as TronDappWallet) : null;
  }

  /**
   * Takes both kinds of token id. One that names a contract leads to a call of balanceOf there.
   * For any other, such as '1002000', the whole id is passed on as the number of a TRC-10 token.
   */
  protected override async readHolding(
    { address, wallet }: TronCall,
    tokenId: string,
  ): Promise<bigint | null> {
    const contract = tronTokenContractOf(tokenId);
    if (contract === null) {
      return wallet.trc10Balance(tokenId);
    }
    const { resultHex } = await wallet.callContract({ contract, data: trc20BalanceOfData(address) });
    return decodeAbiUint(resultHex);
  }

  /**
   * The place of a case decides who may use it: first what needs nothing, then what needs a
   * wallet, last what needs the permission. Moving a case up opens it to more pages.
   */
  protected override async dispatch(request: EthRpcRequest, caller: DappCaller): Promise<unknown> {
    const { method } = request;
    if (refusedMethods.has(method)) {
      throw EthRpcError.unsupported(method);
    }
    switch (method) {
      case 'eth_chainId':
        return tronChainId;
      case 'wallet_switchEthereumChain':
        // Throws for any other chain. A switch to the one in use has nothing to do and is answered
        // with null.
        requireThisChain(request, tronChainId);
        return null;
    }
    const call = await this.openCall(caller);
    const isGranted = call !== null && this.isGranted(call);
    switch (method) {
      case 'eth_accounts':
      case 'tron_accounts':
        // A page without the permission and a page without a Tron wallet get the same empty list,
        // so it can't tell the two apart from this.
        return isGranted ? [call.address] : [];
    }
    if (!call) {
      throw EthRpcError.noWallet();
    }
    switch (method) {
      case 'eth_requestAccounts':
      case 'tron_requestAccounts':
        // Has to finish before the address goes out, because this is where the person is asked if
        // the site isn't known yet.
        await this.letIn(call);
        return [call.address];
    }
    // Covers all of `#act`, so a method that is added there needs no check of its own.
    if (!isGranted) {
      throw EthRpcError.unauthorized();
    }
    return this.exclusive(call, () => this.#act(call, request));
  }

  /**
   * A method that nobody knows ends in the default here. Pages without the permission don't get
   * this far and read that they are unauthorized instead.
   */
  async #act(call: TronCall, request: EthRpcRequest): Promise<unknown> {
    switch (request.method) {
      case 'tron_signTransaction':
        return this.#signTransaction(call, request.at(0));
      case 'tron_signMessageV2': {
        // Converted once, so the text that the person reads and the signature are made from the
        // same bytes.
        const bytes = tronMessageBytes(request.at(0));
        const approval = new DappMessageRequest(call.requester, readableMessageOf(bytes));
        await this.ask(call, approval, (prompter, asked) => prompter.askToSignMessage(asked));
        return askWallet(call, (wallet) => wallet.signMessageV2(bytes));
      }
      case 'wallet_watchAsset': {
        this.requireScreen(call);
        const { isNamedBySite, token } = await readWatchedTrc20(request, call);
        const approval = new DappTokenRequest(call.requester, token, isNamedBySite, this.#parts.tokens());
        await this.ask(call, approval, (prompter, asked) => prompter.askToAddToken(asked));
        // The very token that the question showed, not what the page wrote in its options.
        await this.#parts.addToken(token);
        return true;
      }
      default:
        throw EthRpcError.unsupported(request.method);
    }
  }

  /**
   * Gathers all that the question shows, asks once, and then has `rawBytes` signed. These are the
   * bytes from decoding and are not written anew from the intent, so the changes made to the
   * intent for display don't touch what is signed.
   */
  async #signTransaction(call: TronCall, value: unknown): Promise<string> {
    const { clock } = this.#parts;
    const transaction = this.#decode(call, value);
    const { order: pageOrder, raw } = transaction;
    const { bytes: rawBytes, expirationMs } = raw;
    // Before the node is troubled for what nobody will see.
    this.requireScreen(call);
    const asked = await withTrueDecimals(call.wallet, transaction.intent, longestReadMs);
    const whole = await withEarlierAllowance(asked, (approval) => earlierAllowance(call, approval));
    // Started here and awaited when the approval is built, so the checks of the contracts run
    // while the quote is fetched. The same goes for `hasPaid`.
    const doubting = withDoubts(whole, contractReaderFor(call));
    const row = tronDappHistoryRow(whole, call.address);
    const order = tronPaymentIn(asked);
    const hasPaid = hasPaidLately({ clock, wallet: call.wallet }, row);
    const quote = await askWallet(call, (wallet) => wallet.quoteDappTransaction(raw));
    const earlier = await askWallet(call, (wallet) => wallet.earlierDappTransaction({ pageOrder, rawBytes }));
    const orders = [orderIn(asked, call)];
    const main = mainIntentOf(whole);
    // Balances are read for the token that is moved. A TRC-10 transfer of 1002000 gives
    // ['1002000'], which `readHolding` looks up, and a plain TRX transfer gives an empty list.
    const held = isTokenIntent(main) ? [main.assetId] : main.kind === 'trc10Transfer' ? [main.tokenId] : [];
    const requester = await this.requesterFor(call, held);
    // The spread comes first so that the checked intent replaces the decoded one. For `isRepeated`
    // either a recent payment of the wallet or an order approved in this bridge is enough.
    const approval = new TronTransactionApproval(requester, {
      ...transaction,
      intent: await doubting,
      quote,
      earlier,
      isRepeated: (await hasPaid) || this.#approved.hasLike(orders),
      clock,
    });
    await this.ask(call, approval, (prompter, asked) => prompter.askToSignTransaction(asked));
    // The answer may have taken long, so the time is looked at once more before the wallet signs.
    if (approval.isExpired) {
      throw EthRpcError.invalidParams('the transaction expired while it waited for approval; try again');
    }
    const signature = await askWallet(
      call,
      (wallet) => wallet.signDappTransaction({ rawBytes, expirationMs, quote, row, pageOrder, order }),
      (error) => {
        // Whoever has said yes hears of it when nothing comes of that.
        const failure = failureOf(error, TransactionFailure, 'A signature for a web app');
        this.tellPerson(call, failure.localizedMessage(), DappMessages.notSent);
        return walletErrorOf(error);
      },
    );
    // Comes after the signature, so a signing that failed leaves no mark and can be tried again as
    // new.
    this.#approved.addAll(orders);
    return signature;
  }

  #decode({ address }: TronCall, value: unknown): TronDappTransaction {
    const { clock, tokens } = this.#parts;
    try {
      return decodeTronDappTransaction(value, { now: clock.now(), tokens: tokens(), wallet: address });
    } catch (error) {
      // A refusal becomes an answer with a code for the page. Any other error passes unchanged.
      if (error instanceof TronDappTxRefusal) {
        const { code, message } = tronRefusalAnswer(error);
        throw new EthRpcError(code, message);
      }
      throw error;
    }
  }
}

function contractReaderFor({ address: own, wallet }: TronCall): ContractReader {
  // A read that takes more than five seconds and one that fails both end as null, so a slow node
  // can't hold up the question for long and a failed check doesn't stop it.
  const inTime = <T>(reading: Promise<T>) =>
    withTimeLimit(reading, longestReadMs, () => null).catch(() => null);
  return {
    async ask(contract, data) {
      const answer = await inTime(wallet.callContract({ contract, data: bare(data) }));
      // A reverted call does have an answer, but it counts as none.
      return answer && !answer.isReverted ? answer.resultHex : null;
    },
    // Knows three answers: false for the wallet's own address and for a token contract, true for
    // an address that is no token, and null when the read gave nothing.
    async isStranger(address) {
      if (address === own) {
        return false;
      }
      const info = await inTime(wallet.describeTokenContract(address));
      return info && !info.isToken;
    },
  };
}

/**
 * Unlike the reads of `contractReaderFor`, a failure isn't turned into null here: it rejects, and
 * the request ends before the question.
 */
async function earlierAllowance(call: TronCall, { contract, spender }: TokenApproval): Promise<string> {
  const data = trc20AllowanceData(call.address, spender);
  const { resultHex } = await askWallet(call, (wallet) => wallet.callContract({ contract, data }));
  return resultHex;
}

/**
 * The asset keeps the kinds of money apart: 'TRX' for the coin, '#1002000' for a TRC-10 token and
 * the contract's address for a TRC-20.
 */
function orderIn(intent: TronTxIntent, call: TronCall): PageOrder {
  switch (intent.kind) {
    case 'trxTransfer':
      return paymentOrder(call, { asset: 'TRX', payee: intent.to, amount: intent.amount });
    case 'trc10Transfer':
      return paymentOrder(call, { asset: `#${intent.tokenId}`, payee: intent.to, amount: intent.amount });
    case 'tokenTransfer': {
      const { contract: asset, to: payee } = intent;
      return paymentOrder(call, { asset, payee, amount: tokenAmountText(intent) });
    }
    case 'tokenApprove': {
      const { adds, contract: asset, spender: payee } = intent;
      const amount = tokenAmountText(intent);
      // An approval that adds to an allowance is filed as a payment, since each repeat would add
      // again. One that sets the figure gets a kind of its own.
      return paymentOrder(call, { asset, amount, payee, kind: adds ? 'payment' : 'allowance' });
    }
    case 'contractCall': {
      const { callValue: amount, contract, data, ofToken } = intent;
      // The recursion goes one level deep, because `ofToken` is a plain transfer here. Other token
      // calls go on to the lines below.
      if (ofToken?.kind === 'tokenTransfer') {
        return orderIn(ofToken, call); // A little TRX beside it makes no other payment.
      }
      // With TRX in the call, its amount and the contract make the order and the data is left out.
      // With 0n the data has to tell one call from another.
      return amount > 0n
        ? paymentOrder(call, { asset: 'TRX', payee: contract, amount, kind: 'call' })
        : callOrder(call, contract, data);
    }
  }
}

export const tronProviderBridgeToken = boundServiceToken<TronProviderBridge>('TronProviderBridge');
