import { useLayoutEffect, useRef, useState } from 'react';
import { TextRuler } from '#/design_system/address/text_ruler';
import styles from './seed_grid.module.css';

interface SeedGridProps {
  readonly words: readonly string[];
  readonly isMasked: boolean;
}

const numberGap = 8;
const columnGap = 16;
const mask = '••••';

/** The numbered words, in two columns where they fit. Nothing moves when they are unmasked. */
export function SeedGrid({ words, isMasked }: SeedGridProps) {
  const grid = useRef<HTMLOListElement>(null);
  const [{ columns, numberWidth }, setLayout] = useState({ columns: 1, numberWidth: 0 });
  useLayoutEffect(() => {
    const list = grid.current;
    const [number, word] = list?.firstElementChild?.children ?? [];
    if (!list || !number || !word) {
      return;
    }
    const measure = () => {
      const numberWidth = widest(
        number,
        [...words.keys()].map((index) => `${index + 1}`),
      );
      const cell = numberWidth + numberGap + widest(word, words);
      setLayout({ columns: 2 * cell + columnGap <= list.clientWidth ? 2 : 1, numberWidth });
    };
    measure();
    // The mask changes its size when the font arrives and when the person's text size changes.
    const observer = new ResizeObserver(measure);
    observer.observe(list);
    observer.observe(word);
    return () => observer.disconnect();
  }, [words]);
  return (
    <ol
      ref={grid}
      className={styles.grid}
      style={{ '--columns': columns, '--number-width': `${numberWidth}px` }}
      aria-hidden={isMasked}
      data-key="seed_view_phrase"
      // The browser's translator sends what it reads to its maker.
      translate="no"
    >
      {words.map((word, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a word is its place; phrases can repeat a word.
        <li key={index} className={styles.cell}>
          <span className={styles.number}>{index + 1}</span>
          <span className={styles.word}>{isMasked ? mask : word}</span>
        </li>
      ))}
    </ol>
  );
}

function widest(element: Element, texts: readonly string[]): number {
  const ruler = new TextRuler(element);
  return Math.ceil(Math.max(...texts.map((text) => ruler.widthOf(text))));
}
