/*
 * Puts together the collectors that carry the app's data into a backup and back. The caller
 * supplies the live stores; they are wrapped one by one, with the browser's share expanded by
 * chain, and each collector is hooked up to the same announcement of restored data. CollectorSet
 * takes the finished array, works through it in order and throws if two collectors share a section
 * name, so a new one needs a section of its own.
 */
import { OwnedAliases } from '../../aliases/owned_aliases';
import type { AssetOrderService } from '../../assets/asset_order_service';
import type { AssetRegistry } from '../../assets/asset_registry';
import type { AssetVisibilityService } from '../../assets/asset_visibility_service';
import type { UserTokenStore } from '../../assets/user_token_store';
import type { BrowserBookmarkStores } from '../../browser/browser_bookmark_stores';
import { CoinType } from '../../coins/coin_type';
import type { ContactsLocalDataSource } from '../../contacts/contacts_local_data_source';
import type { SentRecipientsDataSource } from '../../database/sent_recipients_data_source';
import { DirectDepositStore } from '../../direct_deposit/direct_deposit_store';
import type { NodeSelectionService } from '../../nodes/node_selection_service';
import type { NotesLocalDataSource } from '../../notes/notes_local_data_source';
import type { AppPreferences } from '../../preferences/stored_keys';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { SharedNotesConfigStore } from '../../shared_notes/shared_notes_config_store';
import type { RestoredData } from '../../storage/restored_data';
import type { SwapHistoryStore } from '../../swaps/swap_history_store';
import { browserSectionsByChain } from '../format/sections/browser_sections';
import { AliasesCollector } from './aliases_collector';
import { AssetOrderCollector } from './asset_order_collector';
import { AssetVisibilityCollector } from './asset_visibility_collector';
import { BookmarksCollector } from './bookmarks_collector';
import { ContactsCollector } from './contacts_collector';
import { CustomNodesCollector } from './custom_nodes_collector';
import { DirectDepositCollector } from './direct_deposit_collector';
import { HiddenDappsCollector } from './hidden_dapps_collector';
import { PreferencesCollector } from './preferences_collector';
import { PresentWallets } from './present_wallets';
import type { SectionCollector } from './section_collector';
import { SentRecipientsCollector } from './sent_recipients_collector';
import { SharedNotesConfigCollector } from './shared_notes_config_collector';
import { SwapsCollector } from './swaps_collector';
import { TxNotesCollector } from './tx_notes_collector';
import { UserTokensCollector } from './user_tokens_collector';

/** They follow the loaded profile. */
export interface AppStores {
  readonly contacts: ContactsLocalDataSource;
  readonly notes: NotesLocalDataSource;
  readonly recipients: SentRecipientsDataSource;
  readonly nodes: Pick<NodeSelectionService, 'addCustomNode' | 'customNodes' | 'removeCustomNode'>;
  readonly tokens: UserTokenStore;
  /**
   * Goes to the collector of user tokens, beside the token store itself.
   */
  readonly assets: Pick<AssetRegistry, 'learn'>;
  readonly visibility: AssetVisibilityService;
  readonly orders: AssetOrderService;
  readonly swaps: SwapHistoryStore;
  readonly bookmarks: BrowserBookmarkStores;
  /**
   * Besides having a collector of its own, it is what the stores for aliases, shared notes and
   * direct deposits are built on below.
   */
  readonly preferences: AppPreferences;
  /**
   * Used twice: behind PresentWallets, and directly by the collector of swaps.
   */
  readonly registry: Pick<WalletRegistry, 'byId'>;
  readonly restored: RestoredData;
}

/** Whoever adds a store adds its collector here. */
export function appCollectors(stores: AppStores): readonly SectionCollector[] {
  const { preferences } = stores;
  // One instance serves all collectors that go by wallet, so they share one view of the registry.
  const wallets = new PresentWallets(stores.registry);
  // CollectorSet finishes one collector before it starts the next, in this order. User tokens are
  // thus restored before the visibility and the order of assets.
  const collectors = [
    new ContactsCollector(stores.contacts),
    new TxNotesCollector(stores.notes, wallets),
    new SentRecipientsCollector(stores.recipients, wallets),
    new AliasesCollector(new OwnedAliases(preferences), wallets),
    new CustomNodesCollector(stores.nodes),
    new UserTokensCollector(stores.tokens, stores.assets),
    new AssetVisibilityCollector(stores.visibility),
    new AssetOrderCollector(stores.orders, wallets),
    new SharedNotesConfigCollector(new SharedNotesConfigStore(preferences), wallets),
    new SwapsCollector(stores.swaps, stores.registry),
    ...browserCollectors(stores.bookmarks),
    new DirectDepositCollector(new DirectDepositStore(preferences), wallets),
    new PreferencesCollector(preferences),
  ];
  // Set before the array is handed out, so no restore can run through these collectors without it.
  // Each announces for itself: a restore that writes to every section is announced once for each
  // of them, not once in all.
  for (const collector of collectors) {
    collector.onRestored = () => stores.restored.announce();
  }
  return collectors;
}

/**
 * Gives two collectors for each of four chains, eight in all, since bookmarks and hidden dapps are
 * separate sections on each chain.
 */
function browserCollectors(stores: BrowserBookmarkStores): readonly SectionCollector[] {
  const { zano, ethereum, tron, solana } = browserSectionsByChain;
  // The const assertion keeps each entry a pair of coin and sections. Without it the entries would
  // be arrays of either, and the destructuring below would not type-check.
  const sections = [
    [CoinType.zano, zano],
    [CoinType.ethereum, ethereum],
    [CoinType.tron, tron],
    [CoinType.solana, solana],
  ] as const;
  return sections.flatMap(([coin, { bookmarks, hiddenDapps }]) => {
    // Both collectors of a chain get the same store object, so neither works on a copy that the
    // other has outdated.
    const store = stores.forCoin(coin);
    return [new BookmarksCollector(store, bookmarks), new HiddenDappsCollector(store, hiddenDapps)];
  });
}
