/*
 * Switches between a button that adds an amount and the form for it. Only the folding is kept
 * here; what the user types belongs to the parent.
 */
import { useState } from 'react';
import { takeFocus } from '#/design_system/controls/take_focus';
import { AddIcon } from '#/design_system/icons/icons';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './receive_amount_field.module.css';
import { ReceiveAmountForm, type ReceiveAmountFormProps } from './receive_amount_form';
import { emptyRequest } from './receive_request';

type ReceiveAmountFieldProps = Omit<ReceiveAmountFormProps, 'onCleared'>;

/** Folded until the user wants to ask for an amount. */
export function ReceiveAmountField(props: ReceiveAmountFieldProps) {
  const { input, onChanged } = props;
  /** Null: it never was. */
  const [isOpen, setIsOpen] = useState<boolean | null>(null);
  if (!isOpen) {
    // The button takes the focus only after a form was cleared, because the focused element has
    // just gone. On the first showing it must not take it.
    return (
      <button
        ref={isOpen === false ? takeFocus : undefined}
        type="button"
        className={styles.add}
        aria-label={`${ReceiveMessages.addAmount} ${ReceiveMessages.optional}`}
        data-key="receive_amount_add"
        onClick={() => setIsOpen(true)}
      >
        <AddIcon size={20} />
        <span className={styles.label}>{ReceiveMessages.addAmount}</span>{' '}
        <span className={styles.optional}>{ReceiveMessages.optional}</span>
      </button>
    );
  }
  const clear = () => {
    // The parent has to be emptied too, or the folded amount would still be part of the request.
    // The choice of dollars or coins outlives the clearing.
    onChanged({ ...emptyRequest, isInDollars: input.isInDollars });
    setIsOpen(false);
  };
  return <ReceiveAmountForm {...props} onCleared={clear} />;
}
