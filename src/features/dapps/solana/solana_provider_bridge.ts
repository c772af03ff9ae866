/*
 * Answers the `solana_*` requests of web pages. `dispatch` turns unknown methods away, opens a
 * call for the page, checks whether the site has been let in and hands the signing work to a
 * private method, run through `#attend`. Transactions take one path: `#review` reads them,
 * `#approve` asks the person and checks the blockhashes, and `#sign` records the bytes before the
 * wallet signs. Approvals leave traces that later requests use: `#signedFor` helps to review what
 * builds on them, `#approved` shows that a payment is being repeated. The order matters, as
 * nothing may be signed that wasn't reviewed and agreed to.
 */
import { base58, base64 } from '@scure/base';
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { TransactionFailure } from '#/core/error/transaction_errors';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import type { Payment } from '#/core/payments/payment';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import type { ScreenSession } from '#/core/session/screen_session';
import { isJsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { readsAsSolanaTransaction } from '#/core/wallet/solana/wire/reads_as_solana_transaction';
import { parseSolanaWireTransaction } from '#/core/wallet/solana/wire/solana_wire_transaction';
import { DappMessages } from '#/l10n/dapp_messages';
import type { Cancel } from '#/toolkit/cancel';
import { ApprovedPayments } from '../frame/approved_payments';
import { askWallet } from '../frame/ask_wallet';
import type { DappCaller } from '../frame/dapp_caller';
import { EthRpcError } from '../frame/eth_rpc_error';
import type { EthRpcRequest } from '../frame/eth_rpc_request';
import { ProviderBridge, type ProviderBridgeParts } from '../frame/provider_bridge';
import { DappMessageRequest } from '../frame/provider_requests';
import { readableMessageOf } from '../frame/readable_message';
import { sendForPage } from '../frame/send_for_page';
import { longestMessage, readSolanaSignIn } from './read_solana_sign_in';
import { type ReviewedTransaction, reviewForPage } from './review_for_page';
import type { SignedForPages } from './signed_for_pages';
import { solanaDappHistoryRow } from './solana_dapp_history_row';
import { SolanaDappRefusal } from './solana_dapp_refusal';
import type { SolanaCall, SolanaDappWallet } from './solana_dapp_wallet';
import { solanaErrorOf } from './solana_error_of';
import { solanaOrdersOf } from './solana_orders_of';
import { bytesIn, signingParams, transactionIn, transactionsIn } from './solana_params';
import { solanaRefusalAnswer } from './solana_refusal_answer';
import {
  type SolanaEarlierFate,
  type SolanaPrompter,
  SolanaRefusalNotice,
  SolanaSignInApproval,
  SolanaTransactionApproval,
} from './solana_requests';
import { solanaSignInDomainOf, solanaSignInMessage } from './solana_sign_in';

/**
 * `dispatch` relies on this list being complete and exact: its last `default` takes whatever has
 * no case of its own. A method added here without a case there would be handled as sign and send.
 */
const methods: readonly string[] = [
  'solana_accounts',
  'solana_requestAccounts',
  'solana_disconnect',
  'solana_signIn',
  'solana_signMessage',
  'solana_signTransaction',
  'solana_signAllTransactions',
  'solana_signAndSendTransaction',
];

/** As many as pages can have signed at once. */
const mostRemembered = 20;

interface SolanaBridgeParts extends ProviderBridgeParts {
  /**
   * Holds the unsigned bytes of what went to the wallet for signing. `#sign` adds to it and
   * `#earlierFate` looks there for repeats.
   */
  readonly signed: SignedForPages;
  /** Those that the wallet knows. */
  readonly tokens: () => readonly Asset[];
  readonly newPayment: (session: ScreenSession) => Payment;
  readonly onSent: () => void;
}

/** The wallet's side of what Solana's web apps ask. */
export class SolanaProviderBridge extends ProviderBridge<SolanaDappWallet, SolanaPrompter> {
  readonly #parts: SolanaBridgeParts;
  /**
   * The payments that the person has agreed to. `#approve` adds them, `#signAndSend` takes its own
   * back when nothing was sent, and `#earlierFate` compares new ones with them.
   */
  readonly #approved = new ApprovedPayments();
  /** The last ones of each site: the next one can need an account that these open. */
  readonly #signedFor = new Map<string, readonly ReviewedTransaction[]>();

  constructor(parts: SolanaBridgeParts) {
    super(parts, { name: 'Solana', permission: 'solana_accounts', tellsOfDisconnect: true });
    this.#parts = parts;
  }

  protected override walletIn(wallet: WalletBase): SolanaDappWallet | null {
    return isSolanaWallet(wallet) ? wallet : null;
  }

  protected override async dispatch({ method, params }: EthRpcRequest, caller: DappCaller): Promise<unknown> {
    if (!methods.includes(method)) {
      throw EthRpcError.unsupported(method);
    }
    const call = await this.openCall(caller);
    // Without a call, the two harmless methods still get an answer, as if the site had never been
    // let in. What needs an account fails instead.
    if (!call) {
      if (method === 'solana_accounts') {
        return [];
      }
      if (method === 'solana_disconnect') {
        return null;
      }
      throw EthRpcError.noWallet();
    }
    // Connecting and signing in must work for a site that has no grant yet, so the check that
    // throws comes after this switch. Until then the grant decides just whether `solana_accounts`
    // shows the address.
    const isGranted = this.isGranted(call);
    switch (method) {
      case 'solana_accounts':
        return isGranted ? [call.address] : [];
      case 'solana_requestAccounts':
        await this.letIn(call);
        return [call.address];
      case 'solana_disconnect':
        await this.revoke(call.origin, call.address);
        return null;
      case 'solana_signIn':
        // Parameters that aren't an object count as no input, and `readSolanaSignIn` gets null.
        return this.#attend(call, () => this.#signIn(call, isJsonObject(params) ? params.input : null));
    }
    if (!isGranted) {
      throw EthRpcError.unauthorized();
    }
    // Reading the parameters happens before `#attend`, so what fails here goes straight to the
    // page, without a notice to the person.
    const { message, transaction, transactions } = signingParams(params, call.address);
    switch (method) {
      case 'solana_signMessage': {
        // The exact limit is kept by `#signMessage`, which has its own words for a message that is
        // too long.
        const bytes = bytesIn(message, 2 * longestMessage);
        return this.#attend(call, () => this.#signMessage(call, bytes));
      }
      case 'solana_signAllTransactions': {
        const list = transactionsIn(transactions);
        return this.#attend(call, () => this.#signAll(call, list));
      }
      case 'solana_signTransaction': {
        const bytes = transactionIn(transaction);
        return this.#attend(call, () => this.#signOne(call, bytes));
      }
      // Of the eight methods, four have returned above and three have a case here, so this is
      // `solana_signAndSendTransaction`.
      default: {
        const bytes = transactionIn(transaction);
        return this.#attend(call, () => this.#signAndSend(call, bytes));
      }
    }
  }

  /** What the wallet never signs is told to the person before the page hears of it. */
  #attend<T>(call: SolanaCall, act: () => Promise<T>): Promise<T> {
    // A refusal becomes a notice first and an error for the page second. With the reason
    // `durableNonce`, the person sees the notice, and then the page gets code 4200 and "This
    // wallet refuses transactions that never expire." Other errors pass through unchanged.
    return this.exclusive(call, async () => {
      try {
        return await act();
      } catch (error) {
        if (!(error instanceof SolanaDappRefusal)) {
          throw error;
        }
        AppLogger.w(`Solana bridge refused: ${error.reason}`);
        const { code, message } = solanaRefusalAnswer(error);
        const notice = new SolanaRefusalNotice(call.requester, error);
        // When the notice itself ends in an `EthRpcError`, that is swallowed, so the page still
        // gets the code of the refusal. Anything else that goes wrong is thrown in its place.
        await this.ask(call, notice, (prompter, request) => prompter.showRefusal(request)).catch((answer) => {
          if (!(answer instanceof EthRpcError)) {
            throw answer;
          }
        });
        throw new EthRpcError(code, message);
      }
    });
  }

  async #signIn(call: SolanaCall, input: unknown): Promise<unknown> {
    const { address, requester } = call;
    const signIn = readSolanaSignIn(input, requester.host, address);
    // Signing in also connects a site that isn't let in yet. The person is told so in the
    // approval, and the origin must pass the check for secure ones before anything is asked.
    const connects = !this.isGranted(call);
    if (connects) {
      this.requireSecureOrigin(call);
    }
    await this.ask(call, new SolanaSignInApproval(requester, signIn, connects), (prompter, request) =>
      prompter.askToSignIn(request),
    );
    const message = new TextEncoder().encode(solanaSignInMessage(signIn));
    const signature = await askWallet(call, (wallet) => wallet.signBytes(message));
    // The grant comes last: a no, or a wallet that fails to sign, leaves the site as unknown as
    // before.
    if (connects) {
      await this.grant(call);
    }
    // The page gets the exact bytes that were signed, so it can check the signature without
    // building the text again.
    return { address, signedMessage: base64.encode(message), signature: base58.encode(signature) };
  }

  async #signMessage(call: SolanaCall, bytes: Uint8Array): Promise<unknown> {
    const { requester } = call;
    if (bytes.length > longestMessage) {
      throw EthRpcError.invalidParams('the message is too long');
    }
    // Signatures of Solana transactions are made over the bare message bytes. Signing such bytes
    // as a "message" would thus yield a valid signature for a transaction that nobody reviewed.
    if (readsAsSolanaTransaction(bytes)) {
      throw new SolanaDappRefusal('messageIsTransaction');
    }
    const domain = solanaSignInDomainOf(new TextDecoder().decode(bytes));
    // A text whose first line asks to sign in for another host is refused, whatever the rest says.
    // If a page on shop.example sends "bank.example wants you to sign in with your Solana
    // account:", the refusal carries bank.example as its detail. Upper and lower case don't
    // matter, and a null domain means an ordinary message.
    if (domain !== null && domain.toLowerCase() !== requester.host.toLowerCase()) {
      throw new SolanaDappRefusal('signInMismatch', domain);
    }
    // The readable form is for the person's eyes; the signature below is made over the original
    // bytes.
    const approval = new DappMessageRequest(requester, readableMessageOf(bytes));
    await this.ask(call, approval, (prompter, request) => prompter.askToSignMessage(request));
    const signature = await askWallet(call, (wallet) => wallet.signBytes(bytes));
    return { signature: base58.encode(signature) };
  }

  /**
   * Signs without sending. The page gets the signature from the wallet's own slot, since the first
   * slot can belong to someone else who pays the fee.
   */
  async #signOne(call: SolanaCall, bytes: Uint8Array): Promise<unknown> {
    await this.#approve(call, [await this.#review(call, bytes)]);
    const signed = await this.#sign(call, bytes);
    return { signature: signatureIn(signed, call.address), transaction: base64.encode(signed) };
  }

  async #signAll(call: SolanaCall, list: readonly Uint8Array[]): Promise<unknown> {
    const reviewed: ReviewedTransaction[] = [];
    for (const bytes of list) {
      // The transactions before it go along, because a later one can use an account that an
      // earlier one opens. This is why they are reviewed one after the other and not at once.
      reviewed.push(await this.#review(call, bytes, reviewed));
    }
    // One yes covers the whole list. If signing fails halfway, the error goes to the page and the
    // ones already signed are not handed over.
    await this.#approve(call, reviewed);
    const transactions: string[] = [];
    for (const bytes of list) {
      transactions.push(base64.encode(await this.#sign(call, bytes)));
    }
    return { transactions };
  }

  async #signAndSend(call: SolanaCall, bytes: Uint8Array): Promise<unknown> {
    const { newPayment, onSent } = this.#parts;
    const reviewed = await this.#review(call, bytes);
    const row = solanaDappHistoryRow(reviewed.review);
    const payment = newPayment(call.session);
    // The closure below reads this variable when it runs, not when it is made. It holds the
    // unsigned bytes until `#sign` is done, so `sendForPage` must come after that assignment.
    let signed = bytes;
    // Does nothing until `#approve` returns the real one, so the `finally` block can call it after
    // a no as well.
    let forget: Cancel = () => {};
    try {
      await payment.build(async () =>
        orderedTransaction(() => {
          // The call may have gone stale while the person was deciding, so it is checked again
          // right before the wallet sends.
          call.requireCurrent();
          return call.wallet.sendDappTransaction(row, signed);
        }),
      );
      forget = await this.#approve(call, [reviewed]);
      signed = await this.#sign(call, bytes);
      const signature = await sendForPage(payment, {
        txId: () => signatureIn(signed),
        errorOf: solanaErrorOf,
        ...this.newsFor(call, onSent),
      });
      return { signature };
    } finally {
      // A payment that never went out must not make the next try look like a second payment. Just
      // the entry in `#approved` is undone; `#signedFor` and the record of signed bytes keep
      // theirs.
      if (payment.isUnsent) {
        forget();
      }
      payment.leave();
    }
  }

  #review(
    call: SolanaCall,
    bytes: Uint8Array,
    together: readonly ReviewedTransaction[] = [],
  ): Promise<ReviewedTransaction> {
    // Before the node is troubled for what nobody will see.
    this.requireScreen(call);
    const signed = this.#signedFor.get(siteKeyOf(call)) ?? [];
    // `signed` are those approved earlier for this site and address, `together` those that come
    // before it in the same request.
    return reviewForPage(call, bytes, this.#parts.tokens(), { signed, together });
  }

  /** Resolves after a yes, while the network still takes all of them, with the way to forget that it was given. */
  async #approve(call: SolanaCall, reviewed: readonly ReviewedTransaction[]): Promise<Cancel> {
    const reviews = reviewed.map(({ review }) => review);
    // What there is of others stands in the review.
    const allowed = reviews.flatMap(({ approvals }) => approvals.flatMap(({ asset }) => asset?.id ?? []));
    const approval = new SolanaTransactionApproval(
      await this.requesterFor(call, allowed),
      reviews,
      await this.#earlierFate(call, reviewed),
    );
    await this.ask(call, approval, (prompter, request) => prompter.askForTransactions(request));
    // The person may take longer to answer than a blockhash lives, so the node is asked after the
    // yes. The set spares it repeats: three transactions on one blockhash cost one question. An
    // expired one ends the request before anything is remembered or signed.
    for (const blockhash of new Set(reviewed.map((transaction) => transaction.blockhash))) {
      if (!(await this.#afterYes(call, (wallet) => wallet.isBlockhashValid(blockhash)))) {
        throw new SolanaDappRefusal('expired');
      }
    }
    const key = siteKeyOf(call);
    // Older entries fall out first. With 18 remembered and 5 new ones there are 23, and the oldest
    // 3 go.
    this.#signedFor.set(key, [...(this.#signedFor.get(key) ?? []), ...reviewed].slice(-mostRemembered));
    return this.#approved.addAll(solanaOrdersOf(reviewed, call));
  }

  async #earlierFate(
    call: SolanaCall,
    reviewed: readonly ReviewedTransaction[],
  ): Promise<SolanaEarlierFate | null> {
    const { signed } = this.#parts;
    // Who signs in by a memo can do so twice.
    const mayCost = ({ review }: ReviewedTransaction) =>
      review.usesUnknownProgram || solanaOrdersOf([{ review }], call).length > 0;
    // Asking again for the very same bytes is no second payment, as the network takes one
    // transaction just once. What neither pays nor uses an unknown program is left out too.
    const others = reviewed.filter((one) => !signed.has(one.bytes) && mayCost(one));
    // "open" goes before "paid". Say a page repeats a payment with a fresh blockhash: while the
    // blockhash found for the earlier one is valid, that one can still arrive and the answer is
    // "open". Later, the orders in `#approved` decide between "paid" and null.
    for (const blockhash of new Set(others.flatMap(({ bytes }) => signed.earlierBlockhash(bytes) ?? []))) {
      if (await askWallet(call, (wallet) => wallet.isBlockhashValid(blockhash), solanaErrorOf)) {
        return 'open';
      }
    }
    return this.#approved.hasLike(solanaOrdersOf(others, call)) ? 'paid' : null;
  }

  async #sign(call: SolanaCall, bytes: Uint8Array): Promise<Uint8Array> {
    // Recorded before the wallet signs, and awaited: if the record can't be made, no signature
    // exists that a later request wouldn't know of.
    await this.#parts.signed.add(bytes);
    return this.#afterYes(call, (wallet) => wallet.signDappTransaction(bytes));
  }

  /** Whoever has said yes hears of it when nothing comes of that. */
  async #afterYes<T>(call: SolanaCall, ask: (wallet: SolanaDappWallet) => Promise<T>): Promise<T> {
    // Tells the person of the failure and still throws it, so the page hears of it too. A
    // blockhash that is merely expired doesn't fail here: `#approve` gets false and throws a
    // refusal, which `#attend` shows.
    try {
      return await askWallet(call, ask, solanaErrorOf);
    } catch (error) {
      this.tellPerson(call, new TransactionFailure('').localizedMessage(), DappMessages.notSent);
      // Meant for a session that ended without the wallet being locked, where the page's screen
      // may no longer be the one in front.
      if (!call.session.isOpen && !call.hasLocked()) {
        this.#parts.tellElsewhere(DappMessages.switchedTooSoon); // No payment had begun, so no later opening tells it.
      }
      throw error;
    }
  }
}

export const solanaProviderBridgeToken = boundServiceToken<SolanaProviderBridge>('SolanaProviderBridge');

/**
 * Another address or another origin gets a list of its own. A base58 address has no space, so two
 * different pairs can't give the same key.
 */
function siteKeyOf({ address, origin }: SolanaCall): string {
  return `${address} ${origin}`;
}

function isSolanaWallet(wallet: WalletBase): wallet is SolanaDappWallet {
  return wallet.coin === CoinType.solana;
}

/** The first one names the transaction everywhere. */
function signatureIn(bytes: Uint8Array, signer?: string): string {
  const transaction = parseSolanaWireTransaction(bytes);
  // Without a signer, or when the signer has no slot, the first signature is taken. If the wallet
  // signs second, `#signOne` gets slot 1, while the transaction's id still comes from slot 0.
  const slot = signer === undefined ? 0 : (transaction.slotOf(signer) ?? 0);
  return base58.encode(transaction.signatures[slot] ?? new Uint8Array());
}
