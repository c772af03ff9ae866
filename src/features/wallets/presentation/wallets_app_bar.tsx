/*
 * Draws the header of the wallets screen, a round back button beside the title, and leaves it to
 * the caller where `onBack` leads, since that depends on whether there is a route to return to.
 */
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { ChevronLeftIcon } from '#/design_system/icons/icons';
import { KitMessages } from '#/l10n/kit_messages';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import styles from './wallets_app_bar.module.css';

export function WalletsAppBar({ onBack }: { onBack: () => void }) {
  return (
    <header className={styles.bar}>
      <HeaderCircleButton
        size={44}
        semanticLabel={KitMessages.back}
        viewKey="wallets_back_button"
        onTap={onBack}
      >
        <ChevronLeftIcon size={22} />
      </HeaderCircleButton>
      <h1 className={styles.title}>{WalletListMessages.title}</h1>
    </header>
  );
}
