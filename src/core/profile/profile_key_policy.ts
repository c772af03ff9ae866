import { ProfileId } from './profile_id';

const deviceKeys: readonly string[] = [
  'theme_mode',
  'locale',
  'haptics_enabled',
  'coin_order',
  'send_amount_denomination_v1',
  'swap_amount_denomination_v1',
  'swap_rate_type_v1',
  'private_pay_intro_seen_v1',
  'selected_node',
  'custom_nodes',
  'debug_swap_api_base_url_v1',
  'walletconnect_started_v1',
  'duress_upgrade_v1',
];

const devicePrefixes: readonly string[] = [
  'token_spam_filter_',
  'hide_dust_',
  'selected_node_',
  'custom_nodes_',
  'store_region_',
];

/** Under which stored key a profile finds its preferences: "locale" is everyone's, the rest is a profile's own. */
export const ProfileKeyPolicy = {
  /** What the stored keys of all decoy profiles begin with. */
  decoyPrefix: 'profile.',

  /** One-time migrations that have nothing to do in a profile made today. */
  bornMigrated: {
    swap_history_btc_scale_v2: true,
    swap_history_eth_token_scale_v1: true,
    swap_history_zec_scale_v1: true,
    swap_history_tron_scale_v1: true,
    swap_history_bch_scale_v1: true,
    swap_history_sol_scale_v1: true,
    wallet_snapshot_zano_hf7_reset_v1: true,
    browser_metadata_backfilled_v1: true,
    browser_metadata_backfilled_ethereum_v1: true,
    browser_metadata_backfilled_tron_v1: true,
    browser_metadata_backfilled_solana_v1: true,
  },

  profilePrefix(id: ProfileId): string {
    return ProfileId.isReal(id) ? '' : `${ProfileKeyPolicy.decoyPrefix}${id}.`;
  },

  isDeviceKey(key: string): boolean {
    return deviceKeys.includes(key) || devicePrefixes.some((prefix) => key.startsWith(prefix));
  },

  storageKey(key: string, id: ProfileId): string {
    return ProfileKeyPolicy.isDeviceKey(key) ? key : ProfileKeyPolicy.profilePrefix(id) + key;
  },
} as const;
