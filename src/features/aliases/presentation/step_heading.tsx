import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import styles from './step_heading.module.css';

interface StepHeadingProps {
  /** Gets smaller where its longest word has no room: an alias should stay in one piece. */
  readonly title: string;
  readonly body: string;
  /** The longest text that the body may become: it has the room for it from the start, so that nothing below jumps. */
  readonly longestBody?: string;
}

export function StepHeading({ title, body, longestBody = body }: StepHeadingProps) {
  const heading = useStepFocus();
  const longestWord = Math.max(...title.split(' ').map(({ length }) => length));
  return (
    <div className={styles.texts} style={{ '--longest-word': longestWord }}>
      <h2 ref={heading} className={styles.title} tabIndex={-1}>
        {title}
      </h2>
      <p className={styles.body} data-longest={longestBody}>
        <span>{body}</span>
      </p>
    </div>
  );
}
