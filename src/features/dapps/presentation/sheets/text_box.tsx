import { showInvisible } from './show_invisible';
import styles from './text_box.module.css';
import { useGrowing } from './use_growing';

/** More than any box shows at once. */
const firstCharacters = 8_000;

export interface TextBoxProps {
  readonly text: string;
  /** In a font in which each letter can be told from the others. */
  readonly isCode?: boolean;
  /** In pixels; what is longer scrolls. */
  readonly height?: number;
  readonly viewKey?: string;
}

interface NamedTextBoxProps extends TextBoxProps {
  /** What tells a screen reader whose text it is. */
  readonly labelId: string;
}

/** A text of strangers, whole, in a box of its own: nobody takes it for the wallet's words. */
export function TextBox({ text, isCode = false, height = 160, viewKey, labelId }: NamedTextBoxProps) {
  const { endRef, shown } = useGrowing<HTMLSpanElement>(text.length, firstCharacters);
  return (
    <section
      className={styles.text}
      style={{ '--height': `${height}px` }}
      dir="auto"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: keys scroll it
      tabIndex={0}
      aria-labelledby={labelId}
      data-code={isCode}
      data-key={viewKey}
    >
      {showInvisible(text.slice(0, shown))}
      <span ref={endRef} />
    </section>
  );
}
