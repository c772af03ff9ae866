/*
 * Sets up a Zano companion bridge on fakes: a wallet with fixed engine replies, a node that
 * answers in memory, and pages that a test opens in tabs. A request goes from a page through the
 * bridge, which may ask the person, and waits there until the test answers. What happened can be
 * read from `asked`, `told`, `sounds` and `orders`. The switches `network.isDown` and `hiddenTabs`
 * are read at the time of use, so a test can change them midway.
 */
import { AliasCost, AliasRegistration } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import { CompanionPermissionStore, companionPermissions } from '#/core/dapps/dapp_permission_store';
import { defaultNodeForCoin } from '#/core/nodes/node_presets';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { answerRpc } from '../../../../practice/servers/json_rpc';
import { ZanoDaemon } from '../../../../practice/zano/zano_daemon';
import { DappTab } from '../frame/dapp_tab';
import { CompanionBridge } from '../zano/companion_bridge';
import { CompanionDaemonGateway } from '../zano/companion_daemon_gateway';
import type { CompanionPrompter } from '../zano/companion_prompts';
import type { CompanionAccessRequest, CompanionSpendRequest } from '../zano/companion_requests';

export const shop = 'https://shop.example';

/** An open Zano wallet with a browser, a node, and somebody who answers when the test says so. */
export function newCompanion() {
  const wallet = FakeLifecycleWallet.opened(CoinType.zano);
  // Replies of the engine by method name, fixed in advance. Their ids tell in a test which kind of
  // order led to an answer.
  for (const [method, reply] of Object.entries({
    transfer: { tx_hash: 'paid' },
    burn_asset: { tx_id: 'burnt' },
    ionic_swap_accept_proposal: { result_tx_id: 'swapped' },
    ionic_swap_generate_proposal: { hex_raw_proposal: 'abcd' },
    sign_message: { sig: 'signature', pkey: 'key' },
  })) {
    wallet.engineReplies.set(method, reply);
  }
  const sessions = new WalletSessionManager();
  sessions.begin('zano_1', wallet);
  // Shared by the permissions and the payments, so both write to the same store.
  const preferences = new FakePreferences();
  const permissions = new CompanionPermissionStore(preferences);
  const clock = new FakeClock();
  const node = new ZanoDaemon();
  /** A node that can't be reached. */
  const network = { isDown: false };
  // A request with a body is answered as a JSON-RPC call to the node; one without a body gets the
  // list of assets, as from the web API.
  const { clients } = new FakeHttp(({ body }) => {
    if (network.isDown) {
      throw new HttpFailure('receiveTimeout', 'no answer');
    }
    return { body: writeJson(body ? answerRpc(node.methods, body, []) : { assets: node.assets }) };
  });
  /** What people are told outside of the page: "title: message". */
  const told: string[] = [];
  const sounds: string[] = [];
  const aliases = {
    unclearAlias: null as string | null,
    getAliasReward: async () => AliasCost.fromReward(10n ** 12n),
    // Goes through the wallet before it reports success, so a failure there reaches the bridge.
    registerAlias: async (alias: string) => {
      await wallet.registerAlias({ address: wallet.address, alias });
      return new AliasRegistration({ txId: 'registered' });
    },
  };
  const bridge = new CompanionBridge({
    session: sessions,
    permissions,
    gateway: new CompanionDaemonGateway({
      nodes: { activeNode: defaultNodeForCoin },
      http: clients,
      clock,
      webApiUrl: 'https://zano-api.example',
    }),
    aliases,
    clock,
    newPayment: (session) => newPayment(sessions, { preferences, session }),
    tellElsewhere: (message) => void told.push(message),
    onSent: () => void sounds.push('sent'),
  });

  const asked: (CompanionAccessRequest | CompanionSpendRequest)[] = [];
  // Kept in step with `asked`: the question at an index is settled by the resolvers at the same
  // index. Only the latest can be answered from outside, so when a second question comes before
  // the first is answered, the first stays open.
  const answers: PromiseWithResolvers<boolean | null>[] = [];
  const ask = (request: CompanionAccessRequest | CompanionSpendRequest) => {
    const answer = Promise.withResolvers<boolean | null>();
    asked.push(request);
    answers.push(answer);
    return answer.promise;
  };
  const hiddenTabs = new Set<string>();
  const prompter: CompanionPrompter = {
    isShown: (tabId) => !hiddenTabs.has(tabId),
    askForAccess: ask,
    askToSpend: ask,
    // `told` collects two kinds of entries: these with a title, and the bare messages of
    // `tellElsewhere`.
    tell: (title, message) => void told.push(`${title}: ${message}`),
  };
  // Calling what `install` returns lets a test go on without a prompter.
  const takePrompterBack = bridge.prompts.install(prompter);

  /** A page in a tab of its own, unless the test gives one. */
  const openPage = (origin: string | null = shop, tab = new DappTab(crypto.randomUUID(), clock)) => {
    // The document counts as present until `leave` resolves this promise.
    const ended = Promise.withResolvers<void>();
    const document = { origin, isMainFrame: true, ended: ended.promise, evaluate: async () => null };
    return {
      tab,
      /** It leads on to the next one. */
      leave: () => ended.resolve(),
      // Takes the payload as it is, so a test can send text that isn't valid JSON; `request` below
      // builds a proper one.
      send: (payload: string) => bridge.handleRequest(tab, document, payload),
      // The parameters stand beside `method` at the top level, not under a key of their own. An
      // answer that isn't an object is wrapped: true comes back as `{ answer: true }`.
      request: async (method: string, params: object = {}): Promise<JsonObject> => {
        const answer = parseJson(await bridge.handleRequest(tab, document, writeJson({ method, ...params })));
        return isJsonObject(answer) ? answer : { answer };
      },
    };
  };

  // `orders` leaves out the lookup of a swap proposal's details, since it changes nothing. A test
  // can thus expect an empty list when the person said no.
  return {
    aliases,
    asked,
    bridge,
    clock,
    hiddenTabs,
    network,
    node,
    openPage,
    permissions,
    prompter,
    sessions,
    sounds,
    takePrompterBack,
    told,
    wallet,
    /** Lets a site do all that can be granted. */
    trust: (origin = shop) => permissions.grant(origin, wallet.address, companionPermissions),
    /** The person answers the latest sheet. Null: they close it. */
    answer: (isYes: boolean | null) => answers.at(-1)?.resolve(isYes),
    /** What the engine was ordered, reads left out. */
    orders: () =>
      wallet.calls.flatMap(([name, method, params]) =>
        name === 'invokeRaw' && method !== 'ionic_swap_get_proposal_info' ? [[method, params]] : [],
      ),
  };
}
