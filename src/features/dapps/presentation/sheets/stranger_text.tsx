import { useId } from 'react';
import styles from './stranger_text.module.css';
import { TextBox, type TextBoxProps } from './text_box';

/** A text that a page has chosen, below its name. */
export function StrangerText({ label, ...box }: TextBoxProps & { readonly label: string }) {
  const id = useId();
  return (
    <div className={styles.section}>
      <h3 id={id} className={styles.label}>
        {label}
      </h3>
      <TextBox {...box} labelId={id} />
    </div>
  );
}
