/*
 * Takes the memo of a payment request and passes on only what zcashMemoFormatter lets through. The
 * text belongs to the parent and comes back as a prop; just the flag that picks the help line is
 * kept here.
 */
import { useId, useState } from 'react';
import { zcashMemoFormatter } from '#/core/payment_links/zcash_memo_formatter';
import { formatEdit } from '#/design_system/controls/format_edit';
import { TextArea } from '#/design_system/controls/text_area';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './receive_memo_field.module.css';

interface ReceiveMemoFieldProps {
  readonly memo: string;
  readonly onChanged: (memo: string) => void;
}

export function ReceiveMemoField({ memo, onChanged }: ReceiveMemoFieldProps) {
  const labelId = useId();
  /** The last edit was not taken whole. */
  const [isFull, setIsFull] = useState(false);
  return (
    <div className={styles.field}>
      <span id={labelId}>
        <AccentFieldLabel text={ReceiveMessages.memo} />
      </span>
      <TextArea
        fewestLines={1}
        mostLines={3}
        hint={ReceiveMessages.memoHint}
        help={isFull ? ReceiveMessages.memoFull : ReceiveMessages.memoPrivacy}
        value={memo}
        dir="auto"
        aria-labelledby={labelId}
        viewKey="receive_memo_input"
        onChange={({ target }) => {
          const typed = target.value;
          const taken = formatEdit(target, memo, [zcashMemoFormatter]);
          // Any difference means that the edit was cut, as when 257 "é" come back as 256. The next
          // edit that passes whole brings the privacy line back.
          setIsFull(taken !== typed);
          onChanged(taken);
        }}
      />
    </div>
  );
}
