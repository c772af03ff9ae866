/*
 * Shows one handle large on an accent card, between an avatar and a check mark. The handle comes
 * with its "@" already, and the check mark is always there, so it suits registered aliases.
 */
import { CheckCircleIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { AliasHandle } from './alias_handle';
import styles from './alias_identity_card.module.css';
import { AtAvatar } from './at_avatar';

export function AliasIdentityCard({ handle }: { handle: string }) {
  return (
    <AccentSurface variant="card" padding={18}>
      <div className={styles.content}>
        <AtAvatar size={52} />
        <span className={styles.handle} data-key="alias_handle">
          <AliasHandle handle={handle} />
        </span>
        <CheckCircleIcon className={styles.check} />
      </div>
    </AccentSurface>
  );
}
