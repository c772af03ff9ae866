/*
 * Shows the aliases that a wallet has: the first on a large card with buttons to copy and share
 * it, the others as rows below. The rows copy and share on their own, so the state of the copy
 * button here concerns the first alias alone.
 */
import { shareText } from '#/core/sharing/share_text';
import { GlassButton } from '#/design_system/controls/glass_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon, ShareIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { AliasMessages } from '#/l10n/alias_messages';
import { AliasIdentityCard } from './alias_identity_card';
import styles from './alias_identity_view.module.css';
import { AliasRow } from './alias_row';
import { PillButton } from './pill_button';
import stepStyles from './step.module.css';

interface AliasIdentityViewProps {
  /** Without "@"; at least one. The first counts most. */
  readonly aliases: readonly string[];
  readonly onDone: () => void;
}

export function AliasIdentityView({ aliases: [first, ...more], onDone }: AliasIdentityViewProps) {
  // While `isCopied` holds, the button changes both its label and its icon. The handle is copied
  // and shared with its "@".
  const { isCopied, copy } = useCopy();
  const handle = `@${first}`;
  return (
    <div className={stepStyles.step}>
      <AliasIdentityCard handle={handle} />
      <SideBySide>
        <GlassButton
          label={isCopied ? AliasMessages.copied : AliasMessages.copy}
          variant="secondary"
          icon={isCopied ? <CheckIcon size={20} /> : <CopyIcon size={20} />}
          viewKey="alias_copy"
          onPressed={({ currentTarget }) => copy(currentTarget, handle, AliasMessages.aliasCopied)}
        />
        <GlassButton
          label={AliasMessages.share}
          variant="secondary"
          icon={<ShareIcon size={20} />}
          viewKey="alias_share"
          onPressed={({ currentTarget }) => void shareText(handle, currentTarget, AliasMessages.shareSubject)}
        />
      </SideBySide>
      {more.length > 0 && (
        <section className={styles.more}>
          <h2 className="title-medium" data-key="alias_more_heading">
            {AliasMessages.aliasMoreTitle(more.length)}
          </h2>
          <ul className={styles.rows}>
            {more.map((alias) => (
              <AliasRow key={alias} alias={alias} />
            ))}
          </ul>
        </section>
      )}
      <PillButton label={AliasMessages.done} viewKey="alias_identity_done" onPressed={onDone} />
    </div>
  );
}
