import styles from './alias_handle.module.css';

/** On as many lines as the longest alias needs; a node may list longer ones. */
export function AliasHandle({ handle }: { handle: string }) {
  return <bdi className={styles.handle}>{handle}</bdi>;
}
