import { useRef } from 'react';
import { TextRuler } from '../address/text_ruler';
import { useSizes } from '../layout/use_sizes';
import styles from './shrinking_line.module.css';

const smallestSize = 12;

/** Lowers its font size in steps of 1 until the text fits; what is still too long at 12 ends in an ellipsis. */
export function ShrinkingLine({ text }: { text: string }) {
  const line = useRef<HTMLSpanElement>(null);
  const measures = useRef<HTMLSpanElement>(null);
  useSizes(measures, ({ children: [room, ruler] }) => {
    if (line.current && room && ruler) {
      shrink(line.current, room, ruler);
    }
  });
  return (
    <span className={styles.area}>
      <span ref={line} className={styles.line}>
        {text}
      </span>
      <span ref={measures} className={styles.measures} aria-hidden="true">
        <span className={styles.room} />
        <span className={styles.ruler} data-text={text} />
      </span>
    </span>
  );
}

/** The letters' distance shrinks with them, so that the text is exactly as much shorter as its font is smaller. */
function shrink({ style }: HTMLElement, room: Element, ruler: Element): void {
  const { fontSize, letterSpacing, textScale } = new TextRuler(ruler);
  const fullSize = fontSize / textScale;
  const [available, needed] = [widthOf(room), widthOf(ruler)];
  const steps = needed > available ? Math.ceil(fullSize * (1 - (available - 0.1) / needed)) : 0;
  const size = Math.max(Math.min(smallestSize, fullSize), fullSize - steps);
  style.fontSize = `${size / fullSize}em`;
  style.letterSpacing = `${letterSpacing / fontSize}em`;
}

function widthOf(element: Element): number {
  return element.getBoundingClientRect().width;
}
