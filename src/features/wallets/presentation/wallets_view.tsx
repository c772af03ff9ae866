/*
 * Lays out the list of wallets under its app bar, with the buttons to restore and create below,
 * and an overlay while a wallet is being opened. It keeps no state of its own: `state` says what
 * is shown, and taps and swipes go to `actions` with the record of their row.
 */
import { GlassButton } from '#/design_system/controls/glass_button';
import { AddIcon, RestoreIcon } from '#/design_system/icons/icons';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SwitchingOverlay } from '#/design_system/views/switching_overlay';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import { SwipeToDelete } from './swipe_to_delete';
import type { WalletActions } from './wallet_actions';
import { WalletRow } from './wallet_row';
import { WalletsAppBar } from './wallets_app_bar';
import type { WalletsState } from './wallets_state';
import styles from './wallets_view.module.css';

interface WalletsViewProps {
  readonly state: WalletsState;
  /**
   * Goes to each row's `SwipeToDelete` as `enabled`; tapping a row does not depend on it.
   */
  readonly mayDelete: boolean;
  readonly onBack: () => void;
  /**
   * Just the four callbacks, so that a plain object will do as well as a `WalletActions`, which
   * has private fields and could not be imitated.
   */
  readonly actions: Pick<WalletActions, 'open' | 'delete' | 'restore' | 'create'>;
}

export function WalletsView({ state, mayDelete, onBack, actions }: WalletsViewProps) {
  // `activeId` marks a row, while `switchingId` covers the screen; both can be set at once, as
  // when a second wallet is opening while the first is still marked.
  const { wallets, activeId, switchingId } = state;
  // `onSwiped` hands on the promise of `delete`, so the row can wait until the user has answered.
  // The overlay comes after the page in the same stack, not inside the list, since the buttons
  // must be covered too.
  return (
    <GlassScaffold appBar={<WalletsAppBar onBack={onBack} />}>
      <div className={styles.stack}>
        <div className={styles.page}>
          <div className={styles.list}>
            <h2 className={styles.heading}>{WalletListMessages.singleSeedWallets}</h2>
            {wallets.map((record) => (
              <SwipeToDelete
                key={record.id}
                enabled={mayDelete}
                name={record.displayName}
                viewKey={`wallet_dismiss_${record.id}`}
                onSwiped={() => actions.delete(record)}
              >
                <WalletRow
                  record={record}
                  isActive={record.id === activeId}
                  onTap={() => actions.open(record)}
                />
              </SwipeToDelete>
            ))}
          </div>
          <div className={styles.buttons} data-lower-bar>
            <GlassButton
              label={WalletListMessages.restoreWallet}
              variant="secondary"
              icon={<RestoreIcon size={20} />}
              expand
              viewKey="wallets_restore"
              onPressed={actions.restore}
            />
            <GlassButton
              label={WalletListMessages.createWallet}
              icon={<AddIcon size={20} />}
              expand
              viewKey="wallets_create"
              onPressed={actions.create}
            />
          </div>
        </div>
        {switchingId !== null && <SwitchingOverlay message={WalletMessages.opening} />}
      </div>
    </GlassScaffold>
  );
}
