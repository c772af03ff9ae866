/*
 * Fills a PickerRow with a wallet: the logo of its coin, its name, an address and its balance. The
 * caller passes the address separately, so a picker decides which one is shown; the one for payers
 * passes the receive address.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { amountText } from '#/core/money/amount_text';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { AddressLine } from '#/design_system/address/address_line';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { PickerRow } from './picker_row';
import styles from './picker_row.module.css';

interface WalletPickerRowProps {
  readonly wallet: WalletRecord;
  /**
   * Null leaves the line below the name out.
   */
  readonly address: string | null;
  readonly isChosen: boolean;
  readonly onTap: () => void;
}

export function WalletPickerRow({ wallet, address, isChosen, onTap }: WalletPickerRowProps) {
  // A null balance shows the coin's ticker in its place. Zero isn't null and is written as an
  // amount.
  const { balanceAtomic, coin, displayName, id } = wallet;
  return (
    <PickerRow
      logo={<img className={styles.logo} src={coinLogo(coin)} alt="" />}
      title={displayName}
      subtitle={address && <AddressLine address={address} emphasisChars={0} className={styles.address} />}
      isChosen={isChosen}
      end={
        <bdi dir="ltr">
          {balanceAtomic === null ? coin.ticker : amountText(balanceAtomic, nativeAsset(coin))}
        </bdi>
      }
      viewKey={`swap_wallet_${id}`}
      onTap={onTap}
    />
  );
}
