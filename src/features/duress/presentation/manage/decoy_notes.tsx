/*
 * Turns a DuressStatus into up to three warnings, each naming the wallets it is about. Two of the
 * lists come ready in the status and the third is filtered from the decoys; all go through the
 * same Note.
 */
import type { WalletRecord } from '#/core/registry/wallet_record';
import { DuressMessages } from '#/l10n/duress_messages';
import type { DuressStatus } from '../../domain/duress_status';
import { DuressNote } from '../parts/duress_note';

/** By what somebody who is given the duress PIN would tell decoys. */
export function DecoyNotes({ status }: { status: DuressStatus }) {
  const { decoys, leftOver, unhidden } = status;
  // With three decoys of which one has restorePending set, the third note names just that one.
  const recovering = decoys.filter(({ restorePending }) => restorePending);
  return (
    <>
      <Note wallets={unhidden} textOf={DuressMessages.duressUnhidden} viewKey="duress_unhidden" />
      <Note wallets={leftOver} textOf={DuressMessages.duressLeftOver} viewKey="duress_left_over" />
      <Note wallets={recovering} textOf={DuressMessages.duressRecovering} viewKey="duress_recovering" />
    </>
  );
}

interface NoteProps {
  readonly wallets: readonly WalletRecord[];
  readonly textOf: (names: readonly string[]) => string;
  readonly viewKey: string;
}

/**
 * An empty list gives false, which React renders as nothing, so textOf is not called without
 * names.
 */
function Note({ wallets, textOf, viewKey }: NoteProps) {
  return (
    wallets.length > 0 && (
      <DuressNote
        text={textOf(wallets.map(({ displayName }) => displayName))}
        tone="warning"
        viewKey={viewKey}
      />
    )
  );
}
