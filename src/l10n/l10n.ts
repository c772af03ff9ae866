import { AddTokenMessages } from './add_token_messages';
import { AddWalletMessages } from './add_wallet_messages';
import { AddressMessages } from './address_messages';
import { AlertMessages } from './alert_messages';
import { AliasMessages } from './alias_messages';
import { AssetMessages } from './asset_messages';
import { BackupMessages } from './backup_messages';
import { BrowserMessages } from './browser_messages';
import { CloudBackupMessages } from './cloud_backup_messages';
import { CloudRestoreMessages } from './cloud_restore_messages';
import { ContactsMessages } from './contacts_messages';
import { DirectDepositMessages } from './direct_deposit_messages';
import { DuressMessages } from './duress_messages';
import { HistoryMessages } from './history_messages';
import { HomeMessages } from './home_messages';
import { KitMessages } from './kit_messages';
import { NetworkMessages } from './network_messages';
import { NodeMessages } from './node_messages';
import { PrivatePayMessages } from './private_pay_messages';
import { RampMessages } from './ramp_messages';
import { ReceiveMessages } from './receive_messages';
import { ScannerMessages } from './scanner_messages';
import { SeedViewMessages } from './seed_view_messages';
import { SendMessages } from './send_messages';
import { SettingsMessages } from './settings_messages';
import { ShellMessages } from './shell_messages';
import { StakingMessages } from './staking_messages';
import { StorageMessages } from './storage_messages';
import { SwapMessages } from './swap_messages';
import { UnlockMessages } from './unlock_messages';
import { ViewMessages } from './view_messages';
import { WalletListMessages } from './wallet_list_messages';

/**
 * All texts at once. Screens import the file of their feature (`SendMessages.sendFeeNote(…)`): with this one they
 * would load the texts of every other feature too.
 */
export const l10n = {
  ...AddTokenMessages,
  ...AddWalletMessages,
  ...AddressMessages,
  ...AlertMessages,
  ...AliasMessages,
  ...AssetMessages,
  ...BackupMessages,
  ...BrowserMessages,
  ...CloudBackupMessages,
  ...CloudRestoreMessages,
  ...ContactsMessages,
  ...DirectDepositMessages,
  ...DuressMessages,
  ...HistoryMessages,
  ...HomeMessages,
  ...KitMessages,
  ...NetworkMessages,
  ...NodeMessages,
  ...PrivatePayMessages,
  ...RampMessages,
  ...ReceiveMessages,
  ...ScannerMessages,
  ...SeedViewMessages,
  ...SendMessages,
  ...SettingsMessages,
  ...ShellMessages,
  ...StakingMessages,
  ...StorageMessages,
  ...SwapMessages,
  ...UnlockMessages,
  ...ViewMessages,
  ...WalletListMessages,
} as const;

export type AppLocalizations = typeof l10n;
