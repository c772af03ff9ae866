/*
 * Shows a row for each coin and hands the tapped one to `onPick`. It neither creates the decoy nor
 * closes itself: `createDuressActions` opens it in a sheet and closes that with the coin.
 */
import { CoinType } from '#/core/coins/coin_type';
import { AddIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressWalletRow } from '../parts/duress_wallet_row';
import styles from './decoy_details.module.css';

/** For which chain the new decoy is. */
export function AddDecoyChoice({ onPick }: { onPick: (coin: CoinType) => void }) {
  // The name of a coin serves as React key and as view key, so it must be unique: 'zano' gives
  // `duress_add_zano`.
  return (
    <>
      <div>
        <h2 className="title-large">{DuressMessages.addDecoy}</h2>
        <p className={styles.text}>{DuressMessages.addDecoyBody}</p>
      </div>
      <SettingsSection>
        {CoinType.values.map((coin) => (
          <DuressWalletRow
            key={coin.name}
            coin={coin}
            title={coin.displayName}
            subtitle={DuressMessages.startsEmpty(coin.displayName)}
            trailing={<AddIcon size={20} className={styles.add} />}
            viewKey={`duress_add_${coin.name}`}
            onTap={() => onPick(coin)}
          />
        ))}
      </SettingsSection>
    </>
  );
}
