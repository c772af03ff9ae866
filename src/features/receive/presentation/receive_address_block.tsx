/*
 * Shows the receive address in full, under a head that names the network. With an alias, its
 * handle comes between the two and the head gets another label, but the address stays, so it can
 * still be read and selected.
 */
import { CoinType } from '#/core/coins/coin_type';
import { FullAddress } from '#/design_system/address/full_address';
import { glideChildren } from '#/design_system/layout/glide_children';
import { AliasHandle } from '#/features/aliases/presentation/alias_handle';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { AddressHead } from './address_head';
import styles from './receive_address_block.module.css';

interface ReceiveAddressBlockProps {
  readonly address: string;
  readonly coin: CoinType;
  /**
   * Null and an empty text both mean no alias: the line is left out and the head says that this is
   * the user's address.
   */
  readonly aliasHandle: string | null;
}

export function ReceiveAddressBlock({ address, coin, aliasHandle }: ReceiveAddressBlockProps) {
  // People know its tokens by this name, and often choose it at an exchange.
  const network = coin === CoinType.tron ? 'TRON (TRC20)' : coin.displayName;
  return (
    <div ref={glideChildren} className={styles.block}>
      <AddressHead
        label={aliasHandle ? ReceiveMessages.shareable : ReceiveMessages.yourAddress}
        network={ReceiveMessages.receiveNetworkChip(network)}
      />
      {aliasHandle && (
        <p className={styles.alias} data-key="receive_alias">
          <AliasHandle handle={aliasHandle} />
        </p>
      )}
      <FullAddress
        address={address}
        accentColor="#fff"
        accentWeight={700}
        smallestSize={13}
        selectable
        className={styles.address}
        viewKey="receive_address_full"
      />
    </div>
  );
}
