/*
 * Draws a card that offers an alias, with a button to register and one to dismiss the offer. It
 * keeps no state: both buttons only call back, and the card stays until its owner stops rendering
 * it.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { CloseIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { AliasMessages } from '#/l10n/alias_messages';
import styles from './alias_banner.module.css';
import { AtAvatar } from './at_avatar';

interface AliasBannerProps {
  /**
   * Handed straight to the button, so it runs at each click, a quick second one too.
   */
  readonly onRegister: () => void;
  /**
   * The owner has to take the banner away and remember the choice; nothing here does either.
   */
  readonly onDismiss: () => void;
}

/** Offers an alias to somebody whose wallet has none. */
export function AliasBanner({ onRegister, onDismiss }: AliasBannerProps) {
  return (
    <AccentSurface variant="card" padding="12px 4px">
      <div className={styles.banner}>
        <AtAvatar size={40} />
        <div className={styles.offer}>
          <div className={styles.texts}>
            <p className="title-medium">{AliasMessages.bannerTitle}</p>
            <p className="body-small">{AliasMessages.bannerBody}</p>
          </div>
          <button
            type="button"
            className={styles.register}
            data-key="alias_banner_register"
            onClick={onRegister}
          >
            {AliasMessages.register}
          </button>
        </div>
        <IconButton
          label={AliasMessages.dismiss}
          icon={CloseIcon}
          size={18}
          className={styles.dismiss}
          viewKey="alias_banner_dismiss"
          onPressed={onDismiss}
        />
      </div>
    </AccentSurface>
  );
}
