import styles from './viewfinder.module.css';

const turns = ['0deg', '90deg', '180deg', '270deg'];

/** Shows where to hold the code. Everything around it is darkened. */
export function Viewfinder() {
  return (
    <div className={styles.square}>
      {turns.map((turn) => (
        <svg
          key={turn}
          className={styles.corner}
          style={{ rotate: turn }}
          viewBox="0 0 62 62"
          aria-hidden="true"
        >
          <path d="M0 62V28A28 28 0 0 1 28 0H62" />
        </svg>
      ))}
    </div>
  );
}
