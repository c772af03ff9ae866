import type { Preferences } from '#/platform/preferences/preferences';
import { settingKeys } from './settings';

/** Goes on with what it is kept for: the id of a wallet, the name of a coin. */
type Beginning = `${string}_`;

/**
 * Every preference of the app, by whom it belongs to. To store something new, add one line here, or in `settings` if
 * the user chooses it: what is kept apart for each profile, and what is erased with a wallet, follow from it. A key that
 * isn't listed does not compile, and `ProfilePreferences` throws for it.
 *
 * One that ends in "_" is the beginning of a key: "custom_nodes_" stands for "custom_nodes_zano" and all others.
 * Installed apps hold their data under these names, so a name and its scope never change.
 */
export const storedKeys = {
  /** Shared by all profiles. */
  device: [
    ...settingKeys('device'),
    'coin_order',
    'private_pay_intro_seen_v1',
    'debug_swap_api_base_url_v1',
    'walletconnect_started_v1',
    'duress_upgrade_v1',
  ],

  /** Each profile has its own, which goes with the profile: these for each coin, and those below. */
  // Once the device's: whoever let forged payments show behind a duress PIN did so for the real wallets, too.
  coin: settingKeys('coin'),

  profile: [
    // Once the device's: who switched this on behind a duress PIN took the swaps from the owner, too.
    ...settingKeys('profile'),
    'wallet_registry_v1',
    'wallet_registry_v1_damaged',
    'active_wallet_id',
    'previous_active_wallet_id',
    'active_coin',
    'asset_metadata',
    'enabled_asset_ids',
    'disabled_asset_ids',
    'user_tokens_',
    // Once the device's: a server that somebody chose behind a duress PIN was asked about the real wallets, too.
    'selected_node',
    'selected_node_',
    'custom_nodes',
    'custom_nodes_',
    'backup_prompt_last_any_shown',
    'has_contacts_v1',
    'lost_stores_v1',
    'duress_backup_decoys_v1',
    'swap_history_v1',
    'swap_history_v1_damaged',
    'swap_history_before_rescale_v1',
    'ramp_orders_v1',
    'ramp_orders_v1_damaged',
    'browser_bookmarks_v1',
    'browser_bookmarks_ethereum_v1',
    'browser_bookmarks_tron_v1',
    'browser_bookmarks_solana_v1',
    'browser_hidden_dapps_v1',
    'browser_hidden_dapps_ethereum_v1',
    'browser_hidden_dapps_tron_v1',
    'browser_hidden_dapps_solana_v1',
    'browser_bookmark_order_v1',
    'browser_bookmark_order_ethereum_v1',
    'browser_bookmark_order_tron_v1',
    'browser_bookmark_order_solana_v1',
    'companion_permissions_v1',
    'eth_dapp_permissions_v1',
    'solana_dapp_permissions_v1',
    'solana_signed_for_pages_v1',
    'tron_dapp_permissions_v1',
    'walletconnect_bindings_v1',
    'walletconnect_by_link_v1',
    'tw_dozov_dd_v1',
  ],

  /** A profile's one-time migrations, true when done. Whoever makes a profile sets them all: it has nothing old. */
  bornMigrated: [
    'swap_history_btc_scale_v2',
    'swap_history_eth_token_scale_v1',
    'swap_history_zec_scale_v1',
    'swap_history_tron_scale_v1',
    'swap_history_bch_scale_v1',
    'swap_history_sol_scale_v1',
    'wallet_snapshot_zano_hf7_reset_v1',
    'browser_metadata_backfilled_v1',
    'browser_metadata_backfilled_ethereum_v1',
    'browser_metadata_backfilled_tron_v1',
    'browser_metadata_backfilled_solana_v1',
    'alias_names_hidden_v1',
    'has_own_nodes_v1',
    'has_own_filters_v1',
  ],

  /** One for each wallet of a profile, by the wallet's id. Erased with the wallet. */
  wallet: [
    ...settingKeys('wallet'),
    'deletion_begun_',
    'wallet_snapshot_balances_',
    'wallet_snapshot_transfers_',
    'wallet_snapshot_pending_clock_',
    'wallet_snapshot_synced_at_',
    'wallet_snapshot_prices_',
    'wallet_snapshot_offers_',
    'alias_banner_dismissed_',
    'asset_order_',
    'backup_prompt_last_shown_',
    'backup_prompt_shown_',
    'backup_reminder_snoozed_until_',
    'shield_nudge_snoozed_until_',
    'owned_alias_',
    'alias_pending_registration_',
    'payment_under_way_',
    'swap_unanswered_',
    'shared_notes_device_',
    'shared_notes_cursor_',
    'shared_notes_last_sent_',
  ],
} as const satisfies {
  readonly device: readonly string[];
  readonly coin: readonly Beginning[];
  readonly profile: readonly string[];
  readonly bornMigrated: readonly string[];
  readonly wallet: readonly Beginning[];
};

type Complete<Listed extends string> = Listed extends Beginning ? `${Listed}${string}` : Listed;

export type StoredKey = Complete<(typeof storedKeys)[keyof typeof storedKeys][number]>;

/** A wallet's id follows. */
export type WalletKeyPrefix = (typeof storedKeys)['wallet'][number];

/** What stores of the app take: the preferences of the loaded profile, or in a test those of a device. */
export type AppPreferences = Preferences<StoredKey>;
