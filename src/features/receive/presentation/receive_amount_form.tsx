/*
 * Lets the user type the amount and memo of a payment request and shows what comes of them. It
 * keeps no state of its own: each edit goes up through `onChanged` as a whole new input, and the
 * results come back down in `request`. What the asset allows, a price or a memo, is read from
 * `state`.
 */
import { type ReactNode, useId } from 'react';
import { kAmountInputFormatters } from '#/core/money/amount_input_formatters';
import { formatEdit } from '#/design_system/controls/format_edit';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { TextField } from '#/design_system/controls/text_field';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './receive_amount_form.module.css';
import { ReceiveMemoField } from './receive_memo_field';
import { type ReceiveRequest, type RequestInput, withUnit } from './receive_request';
import type { ReceiveState } from './receive_state';
import { UnitToggle } from './unit_toggle';

export interface ReceiveAmountFormProps {
  readonly state: ReceiveState;
  /**
   * Holds the results to show, the equivalent amount and the payment link; each is hidden while it
   * is null.
   */
  readonly request: ReceiveRequest;
  /**
   * The texts as typed, with the unit that the amount is meant in.
   */
  readonly input: RequestInput;
  readonly onChanged: (input: RequestInput) => void;
  /**
   * Separate from `onChanged`, as clearing also folds the form away.
   */
  readonly onCleared: () => void;
}

export function ReceiveAmountForm({ state, request, input, onChanged, onCleared }: ReceiveAmountFormProps) {
  // Ties the visible heading to the text field, which has no label of its own for screen readers.
  const labelId = useId();
  const { asset, usdPrice, takesMemo } = state;
  // Without a price there is nothing to convert with, so the plain ticker stands where the unit
  // toggle would be. Typed text goes through `formatEdit` together with the amount before the
  // edit, and only its result reaches the parent. The link is kept left to right and out of
  // automatic translation, since either would garble it.
  return (
    <div className={styles.form}>
      <KeepsText isFilled={input.amount !== '' || input.memo !== ''}>
        <div className={styles.head}>
          <span id={labelId}>
            <AccentFieldLabel text={ReceiveMessages.amount} />
          </span>
          <button
            type="button"
            className={styles.clear}
            data-key="receive_amount_clear"
            data-ripple
            onClick={onCleared}
          >
            {ReceiveMessages.clear}
          </button>
        </div>
        <TextField
          hint={ReceiveMessages.amountHint}
          value={input.amount}
          inputMode="decimal"
          autoFocus
          aria-labelledby={labelId}
          viewKey="receive_amount_input"
          trailing={
            usdPrice ? (
              <UnitToggle
                ticker={asset.ticker}
                isInDollars={input.isInDollars}
                onChanged={(isInDollars) => onChanged(withUnit(state, input, isInDollars))}
              />
            ) : (
              <span className={styles.ticker}>{asset.ticker}</span>
            )
          }
          onChange={({ target }) =>
            onChanged({ ...input, amount: formatEdit(target, input.amount, kAmountInputFormatters) })
          }
        />
        {request.amountEquivalent !== null && (
          <p className={styles.equivalent} data-key="receive_amount_equivalent">
            {request.amountEquivalent}
          </p>
        )}
        {takesMemo && (
          <ReceiveMemoField memo={input.memo} onChanged={(memo) => onChanged({ ...input, memo })} />
        )}
        {request.paymentLink !== null && (
          <Labelled text={ReceiveMessages.paymentLink}>
            <p className={styles.link} dir="ltr" translate="no" data-key="receive_payment_link">
              {request.paymentLink}
            </p>
          </Labelled>
        )}
      </KeepsText>
    </div>
  );
}

function Labelled({ text, children }: { text: string; children: ReactNode }) {
  return (
    <div className={styles.labelled}>
      <AccentFieldLabel text={text} />
      {children}
    </div>
  );
}
