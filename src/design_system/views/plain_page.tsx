import styles from './plain_page.module.css';

/** A page that has nothing but a title. */
export function PlainPage({ title }: { title: string }) {
  return (
    <main className={styles.page} data-key="plain_page">
      <h1 className={styles.title}>{title}</h1>
    </main>
  );
}
