/*
 * Edits a memo and reports each change at once through onChanged, so onDone carries no text. Every
 * edit passes through the formatter first, and what it leaves is both shown and reported. The
 * counter goes by visible characters, while the formatter cuts by bytes, so the memo can be full
 * well before the counter gets to its end.
 */
import { useState } from 'react';
import { zcashMemoFormatter } from '#/core/payment_links/zcash_memo_formatter';
import { formatEdit } from '#/design_system/controls/format_edit';
import { TextArea } from '#/design_system/controls/text_area';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { SendMessages } from '#/l10n/send_messages';
import styles from './memo_editor.module.css';

interface MemoEditorProps {
  readonly initialMemo: string;
  readonly onChanged: (memo: string) => void;
  readonly onDone: () => void;
}

/**
 * Only shown in the counter; the cut itself is made by the formatter.
 */
const longestMemo = 512;
/** Made when a memo is written: it takes long, and every send screen would wait for it. */
let characters: Intl.Segmenter | null = null;

export function MemoEditor({ initialMemo, onChanged, onDone }: MemoEditorProps) {
  // Read at the first render only: a later initialMemo does not replace what is being written.
  const [memo, setMemo] = useState(initialMemo);
  /** The last edit was not taken whole. */
  const [isFull, setIsFull] = useState(false);
  const length = lengthOf(memo);
  return (
    <>
      <TextArea
        fewestLines={3}
        mostLines={5}
        hint={SendMessages.memoHint}
        help={
          <span className={styles.help}>
            <span>{isFull ? SendMessages.memoFull : SendMessages.memoPrivacy}</span>
            <span className={styles.counter}>{SendMessages.sendMemoCounter(length, longestMemo)}</span>
          </span>
        }
        value={memo}
        autoFocus
        autoCapitalize="off"
        dir="auto"
        viewKey="send_memo"
        onChange={({ target }) => {
          const typed = target.value;
          const taken = formatEdit(target, memo, [zcashMemoFormatter]);
          // If the two differ, something was cut. The next edit that is taken whole brings the
          // privacy note back.
          setIsFull(taken !== typed);
          setMemo(taken);
          onChanged(taken);
        }}
      />
      <div className={styles.done}>
        <ZareriCtaButton label={SendMessages.done} onPressed={onDone} viewKey="send_memo_done" />
      </div>
    </>
  );
}

/** As a person counts: some characters are made of several code points. */
function lengthOf(text: string): number {
  characters ??= new Intl.Segmenter();
  // Segments can be iterated but have no length, hence the array.
  return [...characters.segment(text)].length;
}
