/*
 * Asks what to do with a wallet in a sheet that offers one or two actions and a cancel button.
 * showWalletActionSheet opens it, each button reports its choice through onChoose, and that closes
 * the route with the answer. The sheet carries out nothing itself: acting on the choice is left to
 * whoever awaits the promise.
 */
import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import { StepNote } from '#/design_system/steps/step_note';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import type { Router } from '#/toolkit/navigation/router';
import styles from './wallet_action_sheet.module.css';

/**
 * Names the button, not the deed. What "primary" means depends on the sheet that was shown, so the
 * caller has to remember which one it opened.
 */
export type SheetChoice = 'primary' | 'secondary';

interface SheetAction {
  readonly label: string;
  readonly icon: Icon;
  readonly isDestructive?: boolean;
  /**
   * Ends up as the data-key attribute of the button.
   */
  readonly viewKey: string;
}

export interface WalletSheet {
  /** The wallet's name, for those who hear it. */
  readonly name: string;
  /** The wallet's row. */
  readonly header: ReactNode;
  readonly body: string;
  readonly primary: SheetAction;
  /**
   * Left out, the sheet shows just the primary action and cancel, and "secondary" can't be chosen.
   */
  readonly secondary?: SheetAction;
}

interface WalletActionSheetProps {
  readonly sheet: WalletSheet;
  readonly onChoose: (choice: SheetChoice | null) => void;
}

/** What can be done with a wallet of the backup, and what comes of it. */
export function WalletActionSheet({ sheet, onChoose }: WalletActionSheetProps) {
  const { header, body, primary, secondary } = sheet;
  return (
    <div className={styles.sheet}>
      {header}
      <StepNote text={body} />
      <div className={styles.actions}>
        <ActionButton action={primary} className={styles.primary} onPressed={() => onChoose('primary')} />
        {secondary && (
          <ActionButton
            action={secondary}
            className={styles.secondary}
            onPressed={() => onChoose('secondary')}
          />
        )}
        <button type="button" className={styles.cancel} onClick={() => onChoose(null)}>
          {CloudBackupMessages.cancel}
        </button>
      </div>
    </div>
  );
}

interface ActionButtonProps {
  readonly action: SheetAction;
  readonly className: string | undefined;
  readonly onPressed: () => void;
}

function ActionButton({ action, className, onPressed }: ActionButtonProps) {
  // The icon gets a capitalised name because JSX takes a lowercase tag for an HTML element.
  const { icon: ActionIcon, isDestructive = false, label, viewKey } = action;
  return (
    <button
      type="button"
      className={className}
      data-destructive={isDestructive}
      data-key={viewKey}
      onClick={onPressed}
    >
      <ActionIcon size={20} />
      {label}
    </button>
  );
}

/** Resolves with what was chosen, or null. */
export function showWalletActionSheet(router: Router, sheet: WalletSheet): Promise<SheetChoice | null> {
  return showCardSheet<SheetChoice>(router, sheet.name, (route) => (
    <WalletActionSheet sheet={sheet} onChoose={(choice) => route.close(choice ?? undefined)} />
  ));
}
