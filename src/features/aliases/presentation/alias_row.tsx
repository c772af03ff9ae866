/*
 * Shows one further alias as a list item with its own buttons to copy and share the handle. The
 * labels contain the handle, so that the buttons of several rows can be told apart by a screen
 * reader.
 */
import { shareText } from '#/core/sharing/share_text';
import { IconButton } from '#/design_system/controls/icon_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon, ShareIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { AliasMessages } from '#/l10n/alias_messages';
import { AliasHandle } from './alias_handle';
import styles from './alias_row.module.css';

export function AliasRow({ alias }: { alias: string }) {
  // Held by the row, so copying one alias changes the icon of that row and no other.
  const { isCopied, copy } = useCopy();
  // The alias comes without "@". Adding it here gives the text, both labels, the copy and the
  // share the same form.
  const handle = `@${alias}`;
  return (
    <li>
      <AccentSurface variant="row" padding={4}>
        <div className={styles.content}>
          <span className={styles.handle}>
            <AliasHandle handle={handle} />
          </span>
          <IconButton
            label={AliasMessages.aliasCopyHandle(handle)}
            icon={isCopied ? CheckIcon : CopyIcon}
            size={20}
            onPressed={({ currentTarget }) => copy(currentTarget, handle, AliasMessages.aliasCopied)}
          />
          <IconButton
            label={AliasMessages.aliasShareHandle(handle)}
            icon={ShareIcon}
            size={20}
            onPressed={({ currentTarget }) =>
              void shareText(handle, currentTarget, AliasMessages.shareSubject)
            }
          />
        </div>
      </AccentSurface>
    </li>
  );
}
