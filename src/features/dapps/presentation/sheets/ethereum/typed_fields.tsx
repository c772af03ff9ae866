import { useId } from 'react';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { DappMessages } from '#/l10n/dapp_messages';
import type { EthTypedDataSummary } from '../../../ethereum/eth_typed_data';
import { StrangerRow } from '../stranger_row';
import styles from '../stranger_text.module.css';
import { useGrowing } from '../use_growing';

/** More than any sheet shows at once. */
const firstFields = 40;

/** All that is signed, value by value. There can be thousands. */
export function TypedFields({ fields }: Pick<EthTypedDataSummary, 'fields'>) {
  const id = useId();
  const { endRef, shown } = useGrowing<HTMLDivElement>(fields.length, firstFields);
  return (
    <section className={styles.section} aria-labelledby={id} data-key="eth_sign_fields">
      <h3 id={id} className={styles.label}>
        {DappMessages.message}
      </h3>
      <SendInfoCard>
        {fields.slice(0, shown).map(([path, value], place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change, and a page can name two alike
          <StrangerRow key={place} label={path} value={value} isLabelTheirs />
        ))}
      </SendInfoCard>
      <div ref={endRef} />
    </section>
  );
}
