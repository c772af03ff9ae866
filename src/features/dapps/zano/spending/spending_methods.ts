import type { PrepareOrder } from './companion_order';
import { prepareAlias } from './prepare_alias';
import { prepareBurn } from './prepare_burn';
import { prepareIonicSwap } from './prepare_ionic_swap';
import { prepareIonicSwapAccept } from './prepare_ionic_swap_accept';
import { prepareMessageSign } from './prepare_message_sign';
import { prepareTransfer } from './prepare_transfer';
import { prepareWhitelistAdd } from './prepare_whitelist_add';

/** What moves money, signs, or changes the wallet. Each needs a yes of its own. */
export const spendingMethods: ReadonlyMap<string, PrepareOrder> = new Map([
  ['TRANSFER', prepareTransfer],
  ['IONIC_SWAP', prepareIonicSwap],
  ['IONIC_SWAP_ACCEPT', prepareIonicSwapAccept],
  ['REQUEST_MESSAGE_SIGN', prepareMessageSign],
  ['CREATE_ALIAS', prepareAlias],
  ['ASSETS_WHITELIST_ADD', prepareWhitelistAdd],
  ['BURN_ASSET', prepareBurn],
]);
