/*
 * Lists the decoys as tappable rows and ends with one more row, either for adding a decoy or for
 * showing that some are being made. The data comes in as props, and taps go back out through
 * onOpen and onAdd.
 */
import type { WalletRecord } from '#/core/registry/wallet_record';
import { AddIcon, ChevronRightIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressActionRow } from '../parts/duress_action_row';
import rows from '../parts/duress_row.module.css';
import { DuressWalletRow } from '../parts/duress_wallet_row';

interface DecoyListProps {
  /**
   * Shown in the order given. The ids have to differ, since each serves as React key and as part
   * of the row's viewKey.
   */
  readonly decoys: readonly WalletRecord[];
  /** Others are being made. */
  readonly isCreating: boolean;
  /**
   * Gets the whole record of the tapped row, so the caller needs no lookup by id.
   */
  readonly onOpen: (decoy: WalletRecord) => void;
  readonly onAdd: () => void;
}

/**
 * The last row depends on isCreating: with two decoys there are three rows either way, but while
 * it is true the third has no tap handler, so no further decoy can be asked for from here.
 */
export function DecoyList({ decoys, isCreating, onOpen, onAdd }: DecoyListProps) {
  return (
    <SettingsSection title={DuressMessages.decoyWallets}>
      {decoys.map((decoy) => (
        <DuressWalletRow
          key={decoy.id}
          coin={decoy.coin}
          title={decoy.displayName}
          subtitle={DuressMessages.decoyOf(decoy.coin.displayName)}
          trailing={<ChevronRightIcon size={20} className={rows.chevron} />}
          viewKey={`duress_decoy_${decoy.id}`}
          onTap={() => onOpen(decoy)}
        />
      ))}
      {isCreating ? (
        <CreatingRow />
      ) : (
        <DuressActionRow
          icon={AddIcon}
          title={DuressMessages.addDecoy}
          viewKey="duress_add_decoy"
          onTap={onAdd}
        />
      )}
    </SettingsSection>
  );
}

/**
 * Borrows the row styles of the tappable rows, with a progress circle in the place of an icon.
 */
function CreatingRow() {
  return (
    <div className={rows.row} data-key="duress_adding_decoy">
      <span className={rows.progress}>
        <ProgressCircle size={22} thickness={2.5} />
      </span>
      <div className={rows.texts}>
        <p className={rows.title}>{DuressMessages.creating}</p>
        <p className={rows.body}>{DuressMessages.creatingBody}</p>
      </div>
    </div>
  );
}
