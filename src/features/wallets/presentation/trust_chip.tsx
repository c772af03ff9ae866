import { ShieldCheckIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { tint } from '#/design_system/theme/tint';
import styles from './trust_chip.module.css';

const tints = { '--fill': tint(0xb30c182e), '--border': tint(0x52285aa0) };

/** Says in a few words why the wallet can be trusted. */
export function TrustChip({ label }: { label: string }) {
  return (
    <p className={styles.chip} style={tints}>
      <ShieldCheckIcon size={15} className={styles.shield} />
      <ScaleDown>{label}</ScaleDown>
    </p>
  );
}
