import { BrowserUrl } from '#/core/browser/browser_url';
import type { DappPermissionStore } from '#/core/dapps/dapp_permission_store';
import { hostOf } from '#/core/dapps/host_of';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { ScreenSession } from '#/core/session/screen_session';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { DappMessages } from '#/l10n/dapp_messages';
import type { PageDocument } from '#/platform/web_views/web_views';
import { Prompts } from '#/toolkit/prompts';
import { withTimeLimit } from '#/toolkit/timers';
import { type DappApprovalRequest, type DappRequester, unknownHolding } from './dapp_approval_request';
import { DappApprovals, type DappPrompter } from './dapp_approvals';
import { type DappCaller, dappCallerOf, type WalletCaller } from './dapp_caller';
import type { DappTab } from './dapp_tab';
import { EthRpcError } from './eth_rpc_error';
import { EthRpcRequest } from './eth_rpc_request';
import { DappConnectRequest } from './provider_requests';
import type { ProviderTab } from './provider_tab';
import { encodeEthError, encodeEthResult } from './rpc_answers';

const longestLogLine = 200;
const longestReadMs = 2_000;
/** More than any honest page asks for at once. Nobody troubles the node for further ones. */
const mostOtherTokens = 20;

export interface ProviderPrompter extends DappPrompter {
  askToConnect(request: DappConnectRequest): Promise<boolean | null>;
  /** What became of something that the person has said yes to. */
  tell?(title: string, message: string): void;
}

export interface ProviderBridgeParts {
  readonly session: WalletSessionManager;
  readonly permissions: DappPermissionStore;
  /** Tells people who may have left the browser. */
  readonly tellElsewhere: (message: string) => void;
}

/** What differs between the chains. */
interface ProviderChain {
  /** In the log. */
  readonly name: 'Ethereum' | 'Solana' | 'TRON';
  readonly permission: 'eth_accounts' | 'solana_accounts' | 'tron_accounts';
  /** Web apps hear "disconnect" too when the person disconnects their site. */
  readonly tellsOfDisconnect: boolean;
}

/** A request of a site to the open wallet. */
export interface ProviderCall<Wallet> extends WalletCaller {
  readonly wallet: Wallet;
  /** The wallet's, as the grants and the pages know it. */
  readonly address: string;
  readonly requester: DappRequester;
  /** The wallet that was asked is still the open one, and nobody has disconnected the site since. */
  readonly isConnected: () => boolean;
  /** Whoever has the app open since may be somebody else. */
  readonly hasLocked: () => boolean;
  /** After every wait: throws when that isn't so any more, and when the page has gone. */
  readonly requireCurrent: () => void;
}

/**
 * The wallet's side of the web apps of one chain: who asks, whom the person has let in, one question for each site at a
 * time, and what pages hear of it. Each chain answers its own methods in `dispatch`.
 *
 * Nothing that was true before a wait is believed after it. `requireCurrent` stands after each, and right before anything is
 * signed, sent or stored.
 */
export abstract class ProviderBridge<Wallet extends WalletBase, Prompter extends ProviderPrompter>
  implements ProfileBound
{
  /** The screen on which people answer, while it is there. */
  readonly prompts = new Prompts<Prompter>();
  protected readonly parts: ProviderBridgeParts;
  readonly #chain: ProviderChain;
  readonly #approvals = new DappApprovals(this.prompts, {
    pending: EthRpcError.pending,
    resting: EthRpcError.tooMany,
    unavailable: EthRpcError.noWallet,
    changed: EthRpcError.walletChanged,
    expired: EthRpcError.rejected,
  });
  readonly #tabs = new Set<ProviderTab>();
  /** Whose request may end in a question right now, by the site's origin. */
  readonly #pending = new Map<string, ProviderCall<Wallet>>();
  /** How often a site was disconnected. */
  readonly #revokeEpochs = new Map<string, number>();
  #walletId: string | null;
  #generation: number;

  constructor(parts: ProviderBridgeParts, chain: ProviderChain) {
    this.parts = parts;
    this.#chain = chain;
    this.#walletId = parts.session.walletId;
    this.#generation = parts.session.generation;
    parts.session.addListener(() => this.#onSessionChanged());
  }

  /** The open wallet as one of this chain, or null. */
  protected abstract walletIn(wallet: WalletBase): Wallet | null;

  /** The address as pages and grants write it. */
  protected readAddress(wallet: Wallet): Promise<string> {
    return wallet.getAddress();
  }

  /** What the page gets, or an `EthRpcError`. `openCall` leads to the wallet. */
  protected abstract dispatch(request: EthRpcRequest, caller: DappCaller): Promise<unknown>;

  /** Always answers with the text of one JSON value. */
  async handleRequest(tab: DappTab, document: PageDocument, payload: string): Promise<string> {
    const { name } = this.#chain;
    try {
      const caller = dappCallerOf(tab, document);
      if (!caller) {
        throw new EthRpcError(-32600, 'Unknown origin');
      }
      await tab.pauseFor(payload.length, caller.hasLeft);
      const request = EthRpcRequest.tryParse(payload);
      if (!request) {
        throw new EthRpcError(-32600, 'Malformed request');
      }
      // Not whose page it is: nobody finds in a log what others have visited.
      AppLogger.d(`${name} bridge ← ${request.method.slice(0, longestLogLine)}`);
      return encodeEthResult(await this.dispatch(request, caller));
    } catch (error) {
      if (!(error instanceof EthRpcError)) {
        AppLogger.e(`${name} bridge failed`, error);
        return encodeEthError(EthRpcError.internal());
      }
      if (error.code !== 4001) {
        AppLogger.w(`${name} bridge → error ${error.code}: ${error.message.slice(0, longestLogLine)}`);
      }
      return encodeEthError(error);
    }
  }

  /** Its pages hear from now on which account they have. */
  attachTab(tab: ProviderTab): void {
    this.#tabs.add(tab);
  }

  detachTab(tab: ProviderTab): void {
    this.#tabs.delete(tab);
  }

  /** A new document of an attached tab finds its account again. */
  async syncDocument(tab: ProviderTab, document: PageDocument): Promise<void> {
    const caller = dappCallerOf(tab.dappTab, document);
    try {
      const call = caller && (await this.openCall(caller));
      if (call && this.isGranted(call)) {
        await tab.emitTo(document, 'accountsChanged', [call.address]);
      }
    } catch (error) {
      AppLogger.d(`${this.#chain.name} bridge: tab state not delivered: ${error}`);
    }
  }

  /** The site may know the wallet no more, and what it still asks for ends. False when it knew nothing. */
  async revoke(origin: string, address: string): Promise<boolean> {
    const { permissions } = this.parts;
    this.#revokeEpochs.set(origin, this.#epochOf(origin) + 1);
    this.#approvals.closeAll(origin);
    if (permissions.grantsFor(origin, address).length === 0) {
      return false;
    }
    await permissions.revoke(origin, address);
    // All of it before the page gets its answer: it may connect again at once, which a late event would end.
    await this.#emit('accountsChanged', [], origin);
    if (this.#chain.tellsOfDisconnect) {
      await this.#emit('disconnect', disconnected('This site was disconnected from the wallet.'), origin);
    }
    return true;
  }

  async resetForProfile(): Promise<void> {
    this.#approvals.closeAll();
    this.#pending.clear();
    this.#revokeEpochs.clear();
    this.#tabs.clear();
    this.#walletId = this.parts.session.walletId;
    this.#generation = this.parts.session.generation;
  }

  /** Null while no wallet of this chain is open. */
  protected async openCall(caller: DappCaller): Promise<ProviderCall<Wallet> | null> {
    const { session: sessions } = this.parts;
    const { origin, tab } = caller;
    const wallet = sessions.wallet && this.walletIn(sessions.wallet);
    if (!wallet || sessions.walletId === null) {
      return null;
    }
    const session = new ScreenSession(sessions.walletId, wallet, sessions);
    const { lockGeneration } = sessions;
    const hasLocked = () => sessions.lockGeneration !== lockGeneration;
    const epoch = this.#epochOf(origin);
    const isConnected = () => session.isOpen && epoch === this.#epochOf(origin);
    const requireCurrent = () => {
      if (!isConnected() || caller.hasLeft()) {
        throw EthRpcError.walletChanged();
      }
    };
    const address = await this.readAddress(wallet).catch((error) => {
      AppLogger.w(`${this.#chain.name} bridge could not read the wallet's address: ${error}`);
      return '';
    });
    requireCurrent();
    if (address === '') {
      throw EthRpcError.noWallet();
    }
    const requester = { tabId: tab.id, host: hostOf(origin), address };
    return { ...caller, session, wallet, address, requester, isConnected, hasLocked, requireCurrent };
  }

  protected isGranted({ address, origin }: ProviderCall<Wallet>): boolean {
    return this.parts.permissions.grantsFor(origin, address).includes(this.#chain.permission);
  }

  /** For all that may end in a question to the person: one at a time for each site, from its review to its last step. */
  protected async exclusive<T>(call: ProviderCall<Wallet>, act: () => Promise<T>): Promise<T> {
    const { origin } = call;
    call.requireCurrent();
    // One that has lost its wallet or its site ends by itself; nobody waits for it. A page that has gone may still be paying.
    if (this.#pending.get(origin)?.isConnected()) {
      throw EthRpcError.pending();
    }
    this.#pending.set(origin, call);
    try {
      return await act();
    } finally {
      if (this.#pending.get(origin) === call) {
        this.#pending.delete(origin);
      }
    }
  }

  /** Throws when nobody could be asked now: before the node is troubled for a review that nobody will see. */
  protected requireScreen(call: ProviderCall<Wallet>): void {
    this.#approvals.prompterFor(call, EthRpcError.rejected);
  }

  /** Resolves after a yes that still counts. Everything else is an `EthRpcError`. */
  protected async ask<Request extends DappApprovalRequest>(
    call: ProviderCall<Wallet>,
    request: Request,
    show: (prompter: Prompter, request: Request) => Promise<boolean | null>,
  ): Promise<void> {
    call.requireCurrent();
    await this.#approvals.ask({ caller: call, request, show, denied: EthRpcError.rejected });
    call.requireCurrent();
  }

  /** Who is in already is never asked again, nor made to wait for another question. */
  protected async letIn(call: ProviderCall<Wallet>): Promise<void> {
    if (!this.isGranted(call)) {
      await this.exclusive(call, () => this.connect(call));
    }
  }

  /** Resolves when the site may know the wallet. */
  protected async connect(call: ProviderCall<Wallet>): Promise<void> {
    call.requireCurrent();
    if (this.isGranted(call)) {
      return;
    }
    this.requireSecureOrigin(call);
    await this.ask(call, new DappConnectRequest(call.requester), (prompter, request) =>
      prompter.askToConnect(request),
    );
    await this.grant(call);
  }

  protected requireSecureOrigin({ origin }: DappCaller): void {
    if (!BrowserUrl.isBridgeEligible(new URL(origin))) {
      throw EthRpcError.insecureOrigin();
    }
  }

  /**
   * For a sheet. One that lets somebody spend these tokens, by their asset ids, has to know what there is: who may take 50 of 50
   * may take all. Nobody waits for it for long.
   */
  protected async requesterFor(
    call: ProviderCall<Wallet>,
    tokens: readonly string[],
  ): Promise<DappRequester> {
    const { requester, wallet } = call;
    if (tokens.length === 0) {
      return requester;
    }
    const inTime = <T>(reading: Promise<T>) =>
      withTimeLimit(reading, longestReadMs, () => null).catch(() => null);
    const balances = await inTime(wallet.getBalances());
    const holdings = new Map([...(balances ?? [])].map(([id, { total }]) => [id, total]));
    const others = tokens.filter((id) => !holdings.has(id));
    await Promise.all(
      others.map(async (id, place) => {
        const held = place < mostOtherTokens ? await inTime(this.readHolding(call, id)) : null;
        holdings.set(id, held ?? unknownHolding);
      }),
    );
    return { ...requester, holdings };
  }

  /** Of a token that the wallet doesn't look after. Most people's are of this kind. Null: nobody can tell. */
  protected async readHolding(_call: ProviderCall<Wallet>, _tokenId: string): Promise<bigint | null> {
    return null;
  }

  /** After a yes only. */
  protected async grant(call: ProviderCall<Wallet>): Promise<void> {
    const { address, origin } = call;
    try {
      await this.parts.permissions.grant(origin, address, [this.#chain.permission]);
    } catch (error) {
      // The person has said yes, and the store goes by it until the app ends.
      AppLogger.w(`${this.#chain.name} bridge could not write down that a site is connected: ${error}`);
    }
    call.requireCurrent();
    void this.#emit('accountsChanged', [address], origin);
  }

  /** For the person: a page may say of a payment what it likes. */
  protected tellPerson({ session }: ProviderCall<Wallet>, message: string, title: string): void {
    const { prompter } = this.prompts;
    if (!session.isOpen) {
      return; // The wallet's next opening tells it.
    }
    if (prompter?.tell) {
      prompter.tell(title, message);
    } else {
      this.parts.tellElsewhere(message);
    }
  }

  /** How the person hears of a payment that `sendForPage` sends. */
  protected newsFor(call: ProviderCall<Wallet>, onSent: () => void) {
    return {
      tell: (message: string, title: string) => this.tellPerson(call, message, title),
      onSent: () => {
        onSent();
        // Its page can't say any more what has left, and the next one may ask for it again.
        if (call.hasLeft() && call.session.isOpen) {
          this.parts.tellElsewhere(DappMessages.sentWithoutPage);
        }
      },
    };
  }

  #epochOf(origin: string): number {
    return this.#revokeEpochs.get(origin) ?? 0;
  }

  #onSessionChanged(): void {
    const { generation, walletId } = this.parts.session;
    if (generation === this.#generation) {
      return;
    }
    const isOther = walletId !== this.#walletId;
    this.#generation = generation;
    this.#walletId = walletId;
    this.#approvals.closeAll();
    if (isOther) {
      void this.#emit('disconnect', disconnected('Active wallet changed.'));
    }
  }

  /** To all pages, or those of one site. */
  async #emit(event: string, payload: unknown, origin?: string): Promise<void> {
    await Promise.all([...this.#tabs].map((tab) => tab.emit(event, payload, origin)));
  }
}

function disconnected(message: string): { code: number; message: string } {
  return new EthRpcError(4900, message).toJson();
}
