import { useId } from 'react';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { showInvisible } from './show_invisible';
import { StackedRow } from './stacked_row';
import styles from './stranger_row.module.css';
import { TextBox } from './text_box';

/** In characters. What is longer stands below its label, */
const longestBesideLabel = 28;
/** and what is longer than that scrolls in a box of its own. */
const longestInRow = 160;

/** Addresses, and other data that is compared letter by letter. */
const hexadecimal = /^0x[\da-f]+$/i;

interface StrangerRowProps {
  readonly label: string;
  readonly value: string;
  /** A stranger has chosen the label, too. It is shown as code: nobody takes "You receive" for the wallet's word. */
  readonly isLabelTheirs?: boolean;
  readonly isEmphasized?: boolean;
  readonly viewKey?: string;
}

/** A row whose value, and maybe its label, a stranger has written. All of it can be read. */
export function StrangerRow({ label, value, isLabelTheirs, isEmphasized, viewKey }: StrangerRowProps) {
  const id = useId();
  const name = showInvisible(
    label.length > longestInRow
      ? `${label.slice(0, longestInRow / 2)}…${label.slice(-longestInRow / 2)}`
      : label,
  );
  const shownLabel = isLabelTheirs ? <code className={styles.code}>{name}</code> : name;
  const text = (
    <bdi className={hexadecimal.test(value) ? styles.code : undefined}>{showInvisible(value)}</bdi>
  );
  if (value.length <= longestBesideLabel) {
    return (
      <SendInfoRow label={shownLabel} isEmphasized={isEmphasized} viewKey={viewKey}>
        {text}
      </SendInfoRow>
    );
  }
  return (
    <StackedRow label={shownLabel} labelId={id} viewKey={viewKey}>
      {value.length > longestInRow ? <TextBox text={value} labelId={id} /> : text}
    </StackedRow>
  );
}
