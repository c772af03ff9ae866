/*
 * Answers the requests of pages to the open Zano wallet and asks the person where a site has no
 * permission yet or wants to spend. `handleRequest` turns each outcome into JSON; `#dispatch` ties
 * the request to its page and to the wallet open at that moment, and `#answer` sends it on to the
 * grants, a read or `#spend`. Time passes at every `await`, so access, session and patience are
 * checked again after the waits. Sheets go through `#approvals`, and `#spending` keeps one site
 * from having two orders under way.
 */
import type { AliasService } from '#/core/aliases/alias_service';
import type { Asset } from '#/core/assets/asset';
import { BrowserUrl } from '#/core/browser/browser_url';
import {
  type CompanionPermission,
  type CompanionPermissionStore,
  companionPermissions,
} from '#/core/dapps/dapp_permission_store';
import { hostOf } from '#/core/dapps/host_of';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import { ScreenSession } from '#/core/session/screen_session';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { writeJson } from '#/core/utils/write_json';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { ZanoCompanionOps } from '#/core/wallet/wallet_capabilities';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { PageDocument } from '#/platform/web_views/web_views';
import type { Cancel } from '#/toolkit/cancel';
import { ApprovedPayments } from '../frame/approved_payments';
import type { DappRequester } from '../frame/dapp_approval_request';
import { DappApprovals } from '../frame/dapp_approvals';
import { dappCallerOf, type WalletCaller } from '../frame/dapp_caller';
import type { DappTab } from '../frame/dapp_tab';
import { pageRequestOf } from '../frame/page_request_of';
import type { ProviderServices } from '../frame/provider_services';
import type { CompanionDaemonGateway } from './companion_daemon_gateway';
import { CompanionPrompts } from './companion_prompts';
import { companionReads } from './companion_reads';
import { CompanionRefusal } from './companion_refusal';
import { CompanionAccessRequest, type CompanionSpending, CompanionSpendRequest } from './companion_requests';
import { internalMethods } from './internal_methods';
import { rpcEnvelope } from './rpc_envelope';
import { runCompanionOrder } from './run_companion_order';
import type { PrepareOrder } from './spending/companion_order';
import { walletFlag } from './spending/mixin_for';
import { spendingMethods } from './spending/spending_methods';
import { spendingOrdersOf } from './spending/spending_orders_of';

/**
 * Method names come from the page, also inside the text of a refusal, and may be of any length.
 */
const longestLogLine = 200;

/**
 * Functions, so that each refusal is an error of its own, made where it is needed.
 */
const refusals = {
  pending: () => new CompanionRefusal('Request already pending'),
  resting: () => new CompanionRefusal('Too many requests were denied'),
  unavailable: () => new CompanionRefusal('Wallet is not available'),
  changed: () => new CompanionRefusal('Active wallet changed'),
  expired: () => new CompanionRefusal('Timeout exceeded'),
};

interface CompanionBridgeParts extends ProviderServices {
  readonly permissions: CompanionPermissionStore;
  readonly gateway: CompanionDaemonGateway;
  readonly aliases: Pick<AliasService, 'getAliasReward' | 'registerAlias' | 'unclearAlias'>;
  readonly clock: DeviceClock;
}

/** A request of a page to the open wallet. */
interface CompanionCall {
  readonly method: string;
  readonly request: JsonObject;
  readonly caller: WalletCaller;
  readonly wallet: ZanoCompanionOps;
  readonly address: string;
  /** For how many milliseconds the page still waits. It has counted them since it asked, other questions included. */
  readonly timeLeft: () => number;
}

/** The wallet's side of what Zano's web apps ask. Pages learn and get only what a person has allowed. */
export class CompanionBridge implements ProfileBound {
  readonly prompts = new CompanionPrompts();
  readonly #approvals = new DappApprovals(this.prompts, refusals);
  readonly #parts: CompanionBridgeParts;
  /**
   * Kept across requests, so that a sheet can say when about the same was approved before.
   */
  readonly #approved = new ApprovedPayments();
  /** For whom something is asked or leaving right now, by the site's origin. */
  readonly #spending = new Map<string, ScreenSession>();

  constructor(parts: CompanionBridgeParts) {
    this.#parts = parts;
    // A sheet belongs to the wallet that was open when it was asked, so none may outlast a change
    // of the session.
    parts.session.addListener(() => this.#approvals.closeAll());
  }

  /** Always answers with the text of one JSON value. */
  async handleRequest(tab: DappTab, document: PageDocument, payload: string): Promise<string> {
    try {
      return writeJson(await this.#dispatch(tab, document, payload));
    } catch (error) {
      // Only the text of a `CompanionRefusal` is meant for the page. Other errors go to the log,
      // and the page reads no more than "Internal error".
      if (error instanceof CompanionRefusal) {
        AppLogger.w(`Companion bridge → error: ${error.message.slice(0, longestLogLine)}`);
        return writeJson({ error: error.message });
      }
      AppLogger.e('Companion bridge failed', error);
      return writeJson({ error: 'Internal error' });
    }
  }

  async resetForProfile(): Promise<void> {
    this.#approvals.closeAll();
  }

  async #dispatch(tab: DappTab, document: PageDocument, payload: string): Promise<unknown> {
    const { clock, session } = this.#parts;
    // Taken before the pause and the queues, because the page counts from here too. With a timeout
    // of 30,000 and 30,000 ms spent behind another question, `timeLeft` gives 0.
    const askedAt = clock.elapsed();
    const site = dappCallerOf(tab, document);
    if (!site) {
      throw new CompanionRefusal('Unknown origin');
    }
    // Comes before the parsing, so that the work on a long payload starts only after the tab's
    // pause.
    await tab.pauseFor(payload.length, site.hasLeft);
    const request = pageRequestOf(payload);
    if (!request) {
      throw new CompanionRefusal('Malformed request');
    }
    const { method } = request;
    // Not whose page it is: nobody finds in a log what others have visited.
    AppLogger.d(`Companion bridge ← ${method.slice(0, longestLogLine)}`);
    // Decided before the wallet is looked at, so the answer is the same whether one is open or
    // not.
    if (internalMethods.has(method)) {
      throw new CompanionRefusal('Unauthorized request');
    }
    const { wallet, walletId } = session;
    const zano = capabilityOf(wallet, 'ZanoCompanionOps');
    if (!wallet || !zano || walletId === null) {
      if (method === 'GET_PERMISSIONS') {
        return { data: [] };
      }
      throw new CompanionRefusal('Wallet is not available');
    }
    // Stands for this opening of this wallet. After each long step `session.isOpen` tells whether
    // it is still the one that the page asked.
    const caller = { ...site, session: new ScreenSession(walletId, wallet, session) };
    const address = await wallet.getAddress().catch((error) => {
      AppLogger.w(`Companion could not read the wallet's address: ${error}`);
      return '';
    });
    const limit = waitOf(request);
    const timeLeft = () => limit - (clock.elapsed() - askedAt);
    return this.#answer({ method, request, caller, wallet: zano, address, timeLeft });
  }

  /**
   * Goes from what needs least to what needs most: the list of grants asks nobody,
   * `REQUEST_ACCESS` asks for what the page names, and the rest needs at least "general". The
   * method is looked up only after that, so an unknown one is refused only once the site has
   * access.
   */
  async #answer(call: CompanionCall): Promise<unknown> {
    const { address, caller, method, request } = call;
    const { gateway, permissions } = this.#parts;
    const { origin, session, tab } = caller;
    if (method === 'GET_PERMISSIONS') {
      return { data: permissions.grantsFor(origin, address) };
    }
    if (address === '') {
      throw new CompanionRefusal('Wallet is not available');
    }
    if (method === 'REQUEST_ACCESS') {
      await this.#requestAccess(call, permissionsIn(request.permissions));
      return { success: true };
    }
    const needed: readonly CompanionPermission[] =
      method === 'GET_WALLET_BALANCE' ? ['general', 'balance'] : ['general'];
    await this.#requestAccess(call, needed);
    /** After all that can take long: the person can have disconnected the site meanwhile. */
    const requireAccess = () => {
      if (!this.#isGranted(call, needed)) {
        throw refusals.changed();
      }
    };
    const prepare = spendingMethods.get(method);
    if (prepare) {
      // `takeTurn` lines up the questions of one tab, and `#exclusive` turns away a second order
      // of the same site from another tab. The lock is taken inside the turn; outside it, a second
      // order of the same tab would be refused instead of waiting.
      const spend = () => this.#spend(call, prepare, requireAccess);
      return tab.takeTurn(() => this.#exclusive(caller, spend), refusals.pending);
    }
    const reading = companionReads.get(method);
    if (!reading) {
      throw new CompanionRefusal(`Unknown method: ${method}`);
    }
    const scene = { origin, address, wallet: call.wallet, gateway, permissions };
    const answer = await tab.reads
      .take(async () => {
        if (caller.hasLeft()) {
          return null; // What a page has left behind must not hold up the next one.
        }
        // Checked when the read's turn has come, as the site can have lost its access while it
        // waited. The page then reads the method's own failure text, because the `catch` below
        // replaces this refusal too.
        requireAccess();
        return reading.read(request, scene);
      })
      .catch((error) => {
        AppLogger.w(`Companion ${method} failed: ${error}`);
        throw new CompanionRefusal(reading.failure);
      });
    // The answer is about the wallet that was open before, so it is withheld once another one is
    // open or the app is locked.
    if (!session.isOpen) {
      throw new CompanionRefusal('Active wallet changed');
    }
    return answer;
  }

  /** Resolves when the site has all of them. */
  async #requestAccess(call: CompanionCall, wanted: readonly CompanionPermission[]): Promise<void> {
    const { address, caller } = call;
    const { origin, tab } = caller;
    // Comes before the look at the grants, so that an origin that isn't eligible gets nothing even
    // if a grant is stored for it.
    if (!BrowserUrl.isBridgeEligible(new URL(origin))) {
      throw new CompanionRefusal('Only HTTPS origins are allowed');
    }
    if (this.#isGranted(call, wanted)) {
      return;
    }
    await tab.takeTurn(async () => {
      // The question before may have been the same.
      if (!this.#isGranted(call, wanted)) {
        await this.#approvals.ask({
          caller,
          request: new CompanionAccessRequest(requesterOf(caller, address), wanted),
          show: (prompter, request) => prompter.askForAccess(request),
          denied: () => new CompanionRefusal('User rejected the access request'),
        });
        // Reached only after a yes, since a no makes `ask` throw. Waiting for the store lets the
        // next request in line find the grant and skip its own sheet.
        await this.#parts.permissions.grant(origin, address, wanted);
      }
    }, refusals.pending);
  }

  /**
   * Grants hang on the site and the wallet's address together, so a site let into one wallet has
   * to ask again for another.
   */
  #isGranted({ address, caller }: CompanionCall, wanted: readonly CompanionPermission[]): boolean {
    const granted = this.#parts.permissions.grantsFor(caller.origin, address);
    return wanted.every((name) => granted.includes(name));
  }

  /** In another tab a site could ask for the same again, before anybody knows what became of it. */
  async #exclusive<T>({ origin, session }: WalletCaller, act: () => Promise<T>): Promise<T> {
    // An entry whose session has closed doesn't block: after the wallet is opened again, the site
    // may ask although the old order hasn't ended.
    if (this.#spending.get(origin)?.isOpen) {
      throw refusals.pending();
    }
    this.#spending.set(origin, session);
    try {
      return await act();
    } finally {
      // A later session can have put its own entry here meanwhile. The old order must not remove
      // that one, or a third could start beside it.
      if (this.#spending.get(origin) === session) {
        this.#spending.delete(origin);
      }
    }
  }

  /**
   * Prepares the order in the tab's queue of reads, then lets `runCompanionOrder` carry it out
   * with `confirm` as the person's word. `confirm` throws unless the answer is yes and everything
   * still holds afterwards.
   */
  async #spend(
    { address, caller, method, request, timeLeft, wallet }: CompanionCall,
    prepare: PrepareOrder,
    requireAccess: () => void,
  ): Promise<unknown> {
    const { aliases, clock, gateway, newPayment, onSent, tellElsewhere } = this.#parts;
    const { origin, session, tab } = caller;
    const denied = () =>
      new CompanionRefusal(
        method === 'REQUEST_MESSAGE_SIGN' ? 'Sign request denied by user' : 'Request denied by user',
      );
    const order = await tab.reads.take(async () => {
      // Before the engine is asked anything: a page can send thousands of these.
      this.#approvals.prompterFor(caller, denied);
      // Asked here so that a wallet that can't spend never leads to a sheet, and once more after
      // the yes.
      await ensureMaySpend(wallet);
      const scene = {
        ...{ origin, address, wallet, gateway, aliases },
        now: () => clock.now(),
        isOpen: () => session.isOpen,
      };
      return prepare(request, scene);
    });
    const orders = spendingOrdersOf(order.spending, { address, origin });
    // Does nothing until `confirm` has remembered the order, so an order that fails earlier has
    // nothing to undo.
    let forget: Cancel = () => {};
    const confirm = async () => {
      // Only a spending that brings an asset needs the wallet's own ones for comparison; the
      // others save the engine the question.
      const known = bringsAsset(order.spending) ? await assetsOf(session.wallet) : [];
      // The last step before the sheet, after the preparation and the assets, both of which can
      // take long enough for the site to be disconnected.
      requireAccess();
      await this.#approvals.ask({
        caller,
        request: new CompanionSpendRequest(
          requesterOf(caller, address),
          order.spending,
          this.#approved.hasLike(orders),
          known,
        ),
        show: (prompter, request) => prompter.askToSpend(request),
        timeLeft,
        denied,
      });
      // The sheet can have been open for long, so what was true before it is checked again. The
      // session comes last, because the wallet can close during the `await` before it.
      await ensureMaySpend(wallet);
      order.recheck?.();
      if (!session.isOpen) {
        throw new CompanionRefusal('Active wallet changed');
      }
      if (order.txId || order.spending.kind === 'ionicSwap') {
        // At once: it can take long to leave, and another page ask for the same meanwhile.
        forget = this.#approved.addAll(orders);
      }
    };
    const result = await runCompanionOrder({
      order,
      method,
      payment: order.txId && newPayment(session),
      confirm,
      // Looks up `forget` when it is called. Handing over the variable itself would pass on the
      // empty function that it holds now, and an unsent payment would stay remembered.
      onUnsent: () => forget(),
      tell: (title, message) => this.#tell(caller, title, message),
    });
    if (method === 'TRANSFER') {
      onSent();
    }
    // With a timeout of 30,000 and a payment that is through after 31,000 ms, `timeLeft` is
    // -1,000: the page has given up, so the person is told instead.
    if (order.txId && (caller.hasLeft() || timeLeft() <= 0) && session.isOpen) {
      // Its page can't say so any more, or has said that nothing came of it, and may ask for it again.
      tellElsewhere(DappMessages.sentWithoutPage);
    }
    return rpcEnvelope(result);
  }

  #tell({ session }: WalletCaller, title: string, message: string): void {
    const { prompter } = this.prompts;
    if (!session.isOpen) {
      return; // The wallet's next opening tells it.
    }
    // Without a prompter the message still gets out by the other way, which takes no title.
    if (prompter) {
      prompter.tell(title, message);
    } else {
      this.#parts.tellElsewhere(message);
    }
  }
}

export const companionBridgeToken = boundServiceToken<CompanionBridge>('CompanionBridge');

function requesterOf({ origin, tab }: WalletCaller, address: string): DappRequester {
  return { tabId: tab.id, host: hostOf(origin), address };
}

/** In milliseconds, as the page gave it. Infinite: for as long as it takes. */
function waitOf({ timeout }: JsonObject): number {
  // 0, -5 and the text "40" all count as no limit. Taking time from infinity leaves infinity, so
  // such a request never runs out.
  return typeof timeout === 'number' && timeout > 0 ? timeout : Number.POSITIVE_INFINITY;
}

/** Each once, in the order in which the page names them. */
function permissionsIn(value: unknown): readonly CompanionPermission[] {
  // An unknown item stays in the list as undefined, so the lengths show it: "general" and "all"
  // give two names but one known, and the whole request is refused rather than granted in part.
  const names = (Array.isArray(value) ? value : []).map((item: unknown) =>
    companionPermissions.find((name) => isJsonObject(item) && item.type === name),
  );
  const known = names.filter((name) => name !== undefined);
  if (known.length === 0 || known.length < names.length) {
    throw new CompanionRefusal('Invalid or empty permissions');
  }
  return [...new Set(known)];
}

/** It can have the name of one that the wallet shows already. */
function bringsAsset({ kind }: CompanionSpending): boolean {
  return kind === 'ionicSwap' || kind === 'swapAccept' || kind === 'whitelistAdd';
}

async function assetsOf(wallet: WalletBase): Promise<readonly Asset[]> {
  try {
    return [...(await wallet.getBalances()).values()].map(({ asset }) => asset);
  } catch (error) {
    // The comparison is only a help on the sheet, so a failure here leaves it out and doesn't stop
    // the order.
    AppLogger.w(`Companion could not read the wallet's assets: ${error}`);
    return [];
  }
}

/** Who only watches a wallet can't spend from it. */
async function ensureMaySpend(wallet: ZanoCompanionOps): Promise<void> {
  let info: JsonObject;
  try {
    info = await wallet.getWalletInfoRaw();
  } catch (error) {
    AppLogger.w(`Companion could not verify wallet type: ${error}`);
    // Without an answer from the engine the order is refused, as if the wallet couldn't spend.
    throw new CompanionRefusal('Failed to verify wallet type');
  }
  if (walletFlag(info, 'is_watch_only')) {
    throw new CompanionRefusal('No permissions');
  }
}
