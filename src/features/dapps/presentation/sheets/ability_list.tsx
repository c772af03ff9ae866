/*
 * Lists under one heading what a site may do after connecting, each ability with a check mark. The
 * texts double as React keys, so the same ability must not be passed twice.
 */
import { CheckCircleIcon } from '#/design_system/icons/icons';
import { DappMessages } from '#/l10n/dapp_messages';
import styles from './ability_list.module.css';

/** What a site can do once it is let in. */
export function AbilityList({ abilities }: { abilities: readonly string[] }) {
  return (
    <section className={styles.abilities}>
      <h3 className={styles.label}>{DappMessages.willBeAble}</h3>
      <ul className={styles.list}>
        {abilities.map((ability) => (
          <li key={ability} className={styles.ability}>
            <CheckCircleIcon size={20} className={styles.icon} />
            {ability}
          </li>
        ))}
      </ul>
    </section>
  );
}
