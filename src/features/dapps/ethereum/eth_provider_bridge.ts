/*
 * Answers what a web page asks of the Ethereum wallet, from reading the chain to signing and
 * paying. `dispatch` sorts the requests: some need no wallet, reads go to the node, and the rest
 * needs a permission and reaches `#act`, where a person is asked before anything is signed, sent
 * or added. What a person approved is kept in `#approved`, so that a second request for the same
 * can be marked as a repetition. `#sent` links sent transactions to those records until a receipt
 * shows that one failed or brought something back.
 */
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { ArrivedPaymentException } from '#/core/error/transaction_errors';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import { isJsonObject } from '#/core/utils/json_object';
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { erc20AllowanceCallData, erc20BalanceOfCallData } from '#/core/wallet/accounts/erc20_call_data';
import { erc20AssetId, erc20ContractOf } from '#/core/wallet/evm/erc20_asset_id';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Cancel } from '#/toolkit/cancel';
import {
  ApprovedPayments,
  actionOrder,
  callOrder,
  otherOrder,
  type PageOrder,
  paymentOrder,
} from '../frame/approved_payments';
import { askWallet } from '../frame/ask_wallet';
import { unknownHolding } from '../frame/dapp_approval_request';
import type { DappCaller } from '../frame/dapp_caller';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { hasPaidLately } from '../frame/has_paid_lately';
import { parseQuantity } from '../frame/parse_quantity';
import { ProviderBridge, type ProviderBridgeParts } from '../frame/provider_bridge';
import { DappTokenRequest } from '../frame/provider_requests';
import type { ProviderServices } from '../frame/provider_services';
import { sendForPage } from '../frame/send_for_page';
import { tokenAmountText } from '../tokens/may_name_collectible';
import { waitsForSignature } from '../tokens/token_call_of';
import { isTokenIntent, mainIntentOf, type TokenApproval, type TokenIntent } from '../tokens/token_intent';
import { tokenDoubtsOf, withDoubts } from '../tokens/with_doubts';
import { withEarlierAllowance } from '../tokens/with_earlier_allowance';
import { withTrueDecimals } from '../tokens/with_true_decimals';
import { afterLastOne } from './after_last_one';
import { answerWithoutWallet } from './answer_without_wallet';
import { decodeEthCalldata, type EthTxIntent } from './decode_eth_calldata';
import type { EthCall, EthDappWallet } from './eth_dapp_wallet';
import { ethNodeErrorOf } from './eth_node_error_of';
import {
  type EthPrompter,
  EthSignApproval,
  EthTransactionApproval,
  type StructuredData,
} from './eth_requests';
import type { EtherWrapping } from './ether_wrapping_of';
import { historyRowFor } from './history_row_for';
import { lengthOfJson } from './length_of_json';
import {
  bringsEther,
  bringsTokens,
  contractReaderFor,
  mayHaveProgram,
  mayHaveSent,
  readInTime,
} from './read_chain';
import { readDappTransaction } from './read_dapp_transaction';
import { readPersonalMessage } from './read_personal_message';
import { readTypedData } from './read_typed_data';
import { readWatchedToken } from './read_watched_token';
import { truePriceOf } from './true_price_of';
import { withTruePieces } from './with_true_pieces';

/** What the wallet's node answers to any page. */
const nodeMethods = new Set([
  'eth_call',
  'eth_estimateGas',
  'eth_getBalance',
  'eth_blockNumber',
  'eth_getBlockByNumber',
  'eth_getBlockByHash',
  'eth_getTransactionByHash',
  'eth_getTransactionReceipt',
  'eth_getTransactionCount',
  'eth_getCode',
  'eth_getLogs',
  'eth_gasPrice',
  'eth_feeHistory',
  'eth_maxPriorityFeePerGas',
  'eth_getStorageAt',
  'eth_sendRawTransaction',
  'web3_clientVersion',
]);

/**
 * Bounds the orders of one typed message that are compared and remembered, since a page decides
 * how many it lists.
 */
const mostPayments = 20;
/** Whoever tries again knows only the last ones. */
const mostSent = 5;

/**
 * A transaction that a person approved, kept until its receipt tells whether the approval should
 * still count against a second try.
 */
interface SentForPage {
  /** Whose it is. No node learns from another wallet's that they belong together. */
  readonly address: string;
  readonly hash: string;
  readonly orders: readonly PageOrder[];
  /** Forgets that it was approved. */
  readonly forget: Cancel;
}

interface EthBridgeParts extends ProviderBridgeParts, ProviderServices {
  readonly clock: Pick<DeviceClock, 'now'>;
  /** Those that the wallet knows. */
  readonly tokens: () => readonly Asset[];
  readonly addToken: (token: Asset) => Promise<void>;
}

/** The wallet's side of what Ethereum's web apps ask. */
export class EthProviderBridge extends ProviderBridge<EthDappWallet, EthPrompter> {
  readonly #parts: EthBridgeParts;
  /**
   * What people approved, by signature or by transaction. Later requests are compared with it to
   * set `isRepeated`.
   */
  readonly #approved = new ApprovedPayments();
  /**
   * The newest comes last. The list is replaced and not changed in place, because several checks
   * of receipts may be reading it at once.
   */
  #sent: readonly SentForPage[] = [];

  constructor(parts: EthBridgeParts) {
    super(parts, { name: 'Ethereum', permission: 'eth_accounts', tellsOfDisconnect: false });
    this.#parts = parts;
  }

  protected override walletIn(wallet: WalletBase): EthDappWallet | null {
    // The cast rests on the coin alone: a wallet of Ethereum is taken to have the methods of
    // `EthDappWallet`.
    return wallet.coin === CoinType.ethereum ? (wallet as EthDappWallet) : null;
  }

  /** Pages and grants know it in small letters. */
  protected override async readAddress(wallet: EthDappWallet): Promise<string> {
    return (await wallet.getAddress()).toLowerCase();
  }

  /** People know it as the rest of the app shows it. */
  protected override async openCall(caller: DappCaller): Promise<EthCall | null> {
    const call = await super.openCall(caller);
    // Only the requester's copy gets the checksum. `call.address` stays in small letters, which
    // the comparisons in this class rely on.
    return call && { ...call, requester: { ...call.requester, address: toEip55Address(call.address) } };
  }

  protected override async readHolding(
    { address, wallet }: EthCall,
    tokenId: string,
  ): Promise<bigint | null> {
    const question = { to: erc20ContractOf(tokenId), data: erc20BalanceOfCallData(address) };
    // Where there is no contract, there is nothing.
    return decodeAbiUint(String(await wallet.rpcCall('eth_call', [question, 'latest']))) ?? 0n;
  }

  /**
   * The order of the steps is the rule here: answers that need no wallet, questions about
   * accounts, the need for a wallet, permissions, reads of the node, and only then what requires a
   * grant.
   */
  protected override async dispatch(request: EthRpcRequest, caller: DappCaller): Promise<unknown> {
    const { method } = request;
    const known = answerWithoutWallet(request);
    if (known) {
      return known.result;
    }
    const call = await this.openCall(caller);
    // Without a wallet or a grant these answer with nothing instead of an error, so a page can ask
    // at any time and learns no address from it.
    switch (method) {
      case 'eth_accounts':
        return call && this.isGranted(call) ? [call.address] : [];
      case 'eth_coinbase':
        return call && this.isGranted(call) ? call.address : null;
      case 'wallet_getPermissions':
        return call && this.isGranted(call) ? permissionsOf(call) : [];
    }
    if (!call) {
      throw EthRpcError.noWallet();
    }
    switch (method) {
      case 'eth_requestAccounts':
        await this.letIn(call);
        return [call.address];
      case 'wallet_requestPermissions':
        // Comes before `letIn`, so a request for other permissions fails without troubling
        // anybody.
        requireAccountsPermission(request);
        await this.letIn(call);
        return permissionsOf(call);
      case 'wallet_revokePermissions':
        await this.revoke(call.origin, call.address);
        return null;
    }
    // Reads pass without a grant, because what the chain says is public and tells nothing of the
    // person.
    if (nodeMethods.has(method)) {
      return this.#askNode(call, request);
    }
    // Also before the method is known to exist: a site that has not been let in hears
    // "unauthorized" even for a method that nobody supports.
    if (!this.isGranted(call)) {
      throw EthRpcError.unauthorized();
    }
    return this.exclusive(call, () => this.#act(call, request));
  }

  /**
   * A lone parameter is wrapped and a missing one becomes an empty list, while a list stays as it
   * is, because `flat` opens one level only. The place in the tab's queue is held until the pause
   * is over.
   */
  #askNode(call: EthCall, { method, params }: EthRpcRequest): Promise<unknown> {
    return call.tab.nodeReads.take(async () => {
      // What a page has left behind must not hold up the next one.
      const answer = await askWallet(
        call,
        (wallet) => wallet.rpcCall(method, [params ?? []].flat()),
        ethNodeErrorOf,
      );
      // The pause depends on the length of the answer and is taken before the place is free, so
      // long answers slow down the tab that asked for them.
      await call.tab.pauseFor(lengthOfJson(answer), call.hasLeft);
      return answer;
    });
  }

  /**
   * Expects that the grant has been checked. Each branch signs, sends or adds only after its
   * prompt has returned without an error.
   */
  async #act(call: EthCall, request: EthRpcRequest): Promise<unknown> {
    switch (request.method) {
      case 'eth_sendTransaction':
        return this.#sendTransaction(call, request);
      case 'personal_sign': {
        const { bytes, subject } = readPersonalMessage(request, call);
        // The node is asked only if the message may be a hash; for other messages the question
        // would cost time and tell nothing.
        const mayOrderAccount = subject.mayBeHash && (await mayHaveProgram(call, call.address));
        await this.#askToSign(call, { ...subject, mayOrderAccount });
        return askWallet(call, (wallet) => wallet.signPersonalMessage(bytes));
      }
      case 'eth_signTypedData_v3':
      case 'eth_signTypedData_v4': {
        // Before the work: a page can send megabytes again and again.
        this.requireScreen(call);
        // Digest and subject come from the same reading, so what is shown belongs to what is
        // signed. Malformed data fails here, before the node or a person is asked.
        const { digest, subject } = readTypedData(request, call.address, this.#parts.tokens());
        const { etherCall, named = [] } = subject;
        // Started here and awaited only after the orders have been read, so that a slow node is
        // waited for once and not once for each question.
        const reading = this.#signerFor(call, subject, [
          ...subject.orders.map(({ assetId }) => assetId),
          ...named.map(({ id }) => id),
        ]);
        const reader = contractReaderFor(call);
        const pricing = subject.price && truePriceOf(subject.price, call, reader);
        const readOrder = async (order: TokenIntent) => {
          // Decimals and doubts are asked for side by side. The pieces come last, since they are
          // worked out from both together.
          const [known, doubts] = await Promise.all([
            withTrueDecimals(call.wallet, order),
            tokenDoubtsOf(order, reader),
          ]);
          return withTruePieces({ ...known, ...doubts });
        };
        // Those that the wallet knows come first, and a page can add thousands of others.
        const orders = await Promise.all(
          subject.orders.map((order, place) =>
            order.token || place < mostPayments ? readOrder(order) : order,
          ),
        );
        const price = await pricing;
        // In small letters, because `orderIn` compares it with the spender to recognise a sale.
        const market = subject.summary.verifyingContract?.toLowerCase();
        // The call that pays ether goes first, ahead of up to 20 orders, so it is also the one
        // that is looked for in the history.
        const payments = [...(etherCall ? [etherCall] : []), ...orders.slice(0, mostPayments)];
        // Where no payment was found, the fields of the message itself have to tell one request
        // from another.
        const pageOrders =
          payments.length > 0
            ? payments.map((order) => orderIn(order, call, { market }))
            : [unreadOrder(subject, call)];
        const requester = await reading;
        const [payment] = payments;
        // Only the first payment is compared with the history; the others are covered by
        // `#approved`.
        const hasPaid = payment !== undefined && (await this.#hasPaid(call, payment));
        const isRepeated = hasPaid || this.#approved.hasLike(pageOrders);
        await this.#askToSign(call, { ...subject, orders, price, isRepeated }, requester);
        // Reached only if the prompt returned, so a refusal leaves nothing behind. It comes before
        // the signing, which can take time while another request arrives.
        this.#approved.addAll(pageOrders);
        return askWallet(call, (wallet) => wallet.signDigest(digest));
      }
      case 'wallet_watchAsset': {
        // Before the contract is read, so that a page without a screen causes no calls to the
        // node.
        this.requireScreen(call);
        const { isNamedBySite, token } = await readWatchedToken(request, call);
        const approval = new DappTokenRequest(call.requester, token, isNamedBySite, this.#parts.tokens());
        await this.ask(call, approval, (prompter, asked) => prompter.askToAddToken(asked));
        await this.#parts.addToken(token);
        return true;
      }
      default:
        throw EthRpcError.unsupported(request.method);
    }
  }

  async #askToSign(
    call: EthCall,
    subject: EthSignApproval['subject'],
    requester = call.requester,
  ): Promise<void> {
    await this.ask(call, new EthSignApproval(requester, subject), (prompter, request) =>
      prompter.askToSign(request),
    );
  }

  /**
   * Looks in the wallet's own history, which also knows payments that no page asked for. Wrapped
   * ether does not count, nor does an intent without a history row.
   */
  async #hasPaid({ wallet }: EthCall, intent: EthTxIntent): Promise<boolean> {
    const { clock } = this.#parts;
    const row = wrappingIn(intent) ? null : historyRowFor(intent);
    return row !== null && hasPaidLately({ clock, wallet }, { amount: row.amount, assetId: row.asset.id });
  }

  /** What others have of the tokens that they share with the person, nobody tells the wallet. */
  async #signerFor(call: EthCall, { isShared }: StructuredData, tokens: readonly string[]) {
    return isShared
      ? { ...call.requester, holdings: new Map(tokens.map((id) => [id, unknownHolding])) }
      : this.requesterFor(call, tokens);
  }

  /** Who trades again because the price had moved wants no two trades, and who has traded may want another one. */
  async #seeWhatCame(call: EthCall): Promise<void> {
    const see = async (sent: SentForPage) => {
      // Without a receipt in time the entry stays, and the next transaction asks again.
      const receipt = await readInTime(call, 'eth_getTransactionReceipt', sent.hash);
      // Looked up again after the wait: another run may have settled the same entry meanwhile.
      if (!isJsonObject(receipt) || !this.#sent.includes(sent)) {
        return;
      }
      // Taken out before the next wait below, so that no second run can settle it too.
      this.#sent = this.#sent.filter((other) => other !== sent);
      const hasFailed = parseQuantity(receipt.status) === 0n;
      // Nothing comes for a mere payment. What came beside it, whoever got that has sent.
      const isCall = !sent.orders.some(({ isPayment }) => isPayment);
      // The ether is looked up only if no tokens came and none of the orders was a mere payment,
      // which saves questions to the node.
      const isTrade = bringsTokens(receipt, call.address) || (isCall && (await bringsEther(call, receipt)));
      if (hasFailed || isTrade) {
        sent.forget();
        // A failed transaction is forgotten altogether, so trying again brings no warning. After a
        // trade the orders are recorded anew, but without their coin.
        this.#approved.addAll(hasFailed ? [] : sent.orders.map((order) => ({ ...order, coin: null })));
      }
    };
    // Entries of other addresses wait until their own wallet is the one that asks.
    await Promise.all(this.#sent.filter(({ address }) => address === call.address).map(see));
  }

  /** What could go by a call that nobody can read. */
  async #heldIn(call: EthCall, contract: string): Promise<TokenIntent | null> {
    // Describes the whole balance at this contract as a transfer. The receiver is not known, so
    // the person's own address stands in `to`.
    const assetId = erc20AssetId(contract);
    const { holdings } = await this.requesterFor(call, [assetId]);
    const amount = holdings?.get(assetId) ?? 0n;
    const token = this.#parts.tokens().find(({ id }) => id === assetId) ?? null;
    const held = { kind: 'tokenTransfer', contract, assetId, to: call.address, amount, token } as const;
    return amount > unknownHolding ? withTrueDecimals(call.wallet, held) : null;
  }

  /**
   * Reads the transaction, starts the questions to the node, stages it, asks the person and sends
   * it. The questions run while the staging goes on and are awaited just before the prompt that
   * needs their answers.
   */
  async #sendTransaction(call: EthCall, request: EthRpcRequest): Promise<string> {
    const { newPayment, onSent, tokens } = this.#parts;
    const { data, gas, to, value } = readDappTransaction(request.at(0), call.address);
    // Before the node is troubled for what nobody will see.
    this.requireScreen(call);
    // The sender is passed along so that a `transferFrom` of the person's own tokens is told apart
    // from one that moves those of others.
    const known = decodeEthCalldata(data, to, tokens(), value, call.address);
    const asked = await withTrueDecimals(call.wallet, known);
    const orders = [orderIn(asked, call, { data })];
    const row = historyRowFor(asked);
    // Awaited at once, unlike the questions below, because `main` and `held` depend on it.
    const whole = await withEarlierAllowance(asked, (approval) => earlierAllowance(call, approval));
    const doubting = withDoubts(whole, contractReaderFor(call));
    // "0x" is a payment without data. Such a payment needs no answer to whether there is a program
    // at `to`, so the node is not asked.
    const isCall = data !== '0x';
    const hasCallee = isCall && mayHaveProgram(call, to);
    const isAccount = isCall && mayHaveSent(call, to);
    const seeing = this.#seeWhatCame(call);
    const main = mainIntentOf(whole);
    // Who pays hears no riches from the contract that they pay.
    const isFree = whole.kind === 'contractCall' && !whole.ofToken && !wrappingIn(whole) && value === 0n;
    const held = isFree ? this.#heldIn(call, to) : null;
    // From here on `payment` has to be left again, whatever happens; the outer `finally` sees to
    // that.
    const payment = newPayment(call.session);
    try {
      const staged = await askWallet(
        call,
        (wallet) =>
          payment.build(() =>
            afterLastOne(call, () =>
              wallet.stageDappTransaction({
                to,
                data,
                valueWei: value,
                gasLimitFloor: gas,
                spendsAsset: row?.asset ?? null,
                spendsAmount: row?.amount ?? null,
                isCurrent: call.isConnected,
              }),
            ),
          ),
        (error) => {
          if (error instanceof ArrivedPaymentException) {
            // Said once only, and the page may keep it to itself.
            this.tellPerson(call, error.toFailure().localizedMessage(), DappMessages.notSent);
          }
          return ethNodeErrorOf(error);
        },
      );
      // Nothing was staged, so there is nothing to show or to send.
      if (!staged) {
        throw EthRpcError.walletChanged();
      }
      // By now the wallet knows what has failed.
      const hasPaid = this.#hasPaid(call, asked);
      // `call.address` is in small letters, while `to` may carry a checksum.
      const isOwn = to.toLowerCase() === call.address;
      const requester = await this.requesterFor(call, isTokenIntent(main) ? [main.assetId] : []);
      const intent = await doubting;
      // Must be over before `hasLike` is asked below: a receipt can remove an approval, and with
      // it the warning.
      await seeing;
      await this.ask(
        call,
        new EthTransactionApproval(requester, {
          staged,
          intent,
          data,
          callsOwnProgram: isOwn && (await hasCallee),
          callsNobody: isCall && !isOwn && !(await hasCallee) && !(await isAccount),
          held: await held,
          isRepeated: (await hasPaid) || this.#approved.hasLike(orders),
        }),
        (prompter, approval) => prompter.askToSend(approval),
      );
      // At once: it can take long to leave, and another page ask for the same meanwhile.
      const forget = this.#approved.addAll(orders);
      const sent = { address: call.address, hash: staged.id, orders, forget };
      // The sixth entry pushes out the oldest. Its approval stays in `#approved`, but no receipt
      // will lift it any more.
      this.#sent = [...this.#sent, sent].slice(-mostSent);
      try {
        return await sendForPage(payment, {
          txId: () => staged.id,
          // Once the session has ended, the node's error says little to the page; that the wallet
          // has changed is the better answer.
          errorOf: (error) => (call.isConnected() ? ethNodeErrorOf(error) : EthRpcError.walletChanged()),
          ...this.newsFor(call, onSent),
        });
      } finally {
        // Only if it surely did not leave. Where that is open, the approval stays, so that a
        // second try is marked as a repetition.
        if (payment.isUnsent) {
          forget();
        }
      }
    } finally {
      // Also reached when the person refuses or the prompt fails.
      payment.leave();
    }
  }
}

export const ethProviderBridgeToken = boundServiceToken<EthProviderBridge>('EthProviderBridge');

/**
 * Asks the token how much the spender may take already. The answer is handed on as the node wrote
 * it, for `withEarlierAllowance` to read.
 */
async function earlierAllowance(call: EthCall, { contract, spender }: TokenApproval): Promise<string> {
  const data = erc20AllowanceCallData(call.address, spender);
  const answer = await askWallet(
    call,
    (wallet) => wallet.rpcCall('eth_call', [{ to: contract, data }, 'latest']),
    ethNodeErrorOf,
  );
  return String(answer);
}

interface OrderSource {
  readonly data?: string;
  /** Whose order people sign. */
  readonly market?: string;
}

function wrappingIn(intent: EthTxIntent): EtherWrapping | null {
  return (intent.kind === 'contractCall' && intent.wrapping) || null;
}

/**
 * Reduces an intent to what makes two requests the same: asset, receiver, amount and kind.
 * `market` is given for typed data only, and `data` only for transactions.
 */
function orderIn(intent: EthTxIntent, call: EthCall, { data = '', market }: OrderSource = {}): PageOrder {
  if (wrappingIn(intent)) {
    return otherOrder(''); // Nobody loses anything by a second time.
  }
  if (intent.kind === 'contractCall' && intent.ofToken?.kind === 'tokenTransfer') {
    return orderIn(intent.ofToken, call); // A little ether beside it makes no other payment.
  }
  if (intent.kind === 'tokenTransfer') {
    const { contract: asset, to: payee } = intent;
    return paymentOrder(call, { asset, payee, amount: tokenAmountText(intent) });
  }
  if (intent.kind === 'tokenApprove') {
    const { adds, contract: asset, spender: payee } = intent;
    const amount = tokenAmountText(intent);
    if (waitsForSignature(payee)) {
      return otherOrder('');
    }
    // `market` comes in small letters or is undefined, and then no approval is a sale.
    const isSale = payee.toLowerCase() === market;
    return paymentOrder(call, {
      asset,
      amount,
      payee,
      kind: isSale ? 'sale' : adds ? 'call' : 'allowance',
    });
  }
  // What is paid with a call has other data each time, such as the number of an order.
  const { to: payee, value: amount } = intent;
  const kind = intent.kind === 'contractCall' ? 'call' : 'payment';
  // With ether the amount decides and the data is left out; without ether only the data can tell
  // two calls apart. Paying 5 wei twice with different data is the same order, but two calls
  // without ether are compared by their data.
  return amount > 0n
    ? paymentOrder(call, { asset: 'ETH', payee, amount, kind })
    : callOrder(call, payee, data);
}

/** For typed data of which nobody knows whether it pays. By what names no contract people sign in, or vote. */
function unreadOrder({ summary }: StructuredData, call: EthCall): PageOrder {
  const { fields, primaryType, verifyingContract } = summary;
  if (verifyingContract === null) {
    return otherOrder('');
  }
  // The number of a proposal or a game is no amount. By others two tries differ that ask for the same.
  const isId = ([path]: (typeof fields)[number]) => /\bid$|_id$|I[dD]$/.test(path);
  // The numbers become part of the action: proposalId=412 and proposalId=999 are two different
  // votes, while an amount of 412 or 999 counts only among the details.
  const action = [verifyingContract, primaryType, ...fields.filter(isId).map((id) => id.join('='))];
  // Salts and nonces are left out because they change with each try and would make a repetition
  // look new.
  const details = fields.filter((field) => !isId(field) && !/(?:salt|nonce)$/i.test(field[0]));
  return actionOrder(call, action.join(' '), details.flat().join(' '));
}

/** As EIP-2255 has them. */
function permissionsOf({ address, origin }: EthCall): readonly unknown[] {
  return [
    {
      parentCapability: 'eth_accounts',
      invoker: origin,
      caveats: [{ type: 'restrictReturnedAccounts', value: [address] }],
    },
  ];
}

/**
 * Looks at the first parameter only. Other names beside `eth_accounts` cause no error, but the
 * answer of `permissionsOf` does not list them either.
 */
function requireAccountsPermission(request: EthRpcRequest): void {
  const wanted = request.at(0);
  if (!isJsonObject(wanted) || !Object.hasOwn(wanted, 'eth_accounts')) {
    throw EthRpcError.invalidParams(`${request.method} supports only eth_accounts`);
  }
}
