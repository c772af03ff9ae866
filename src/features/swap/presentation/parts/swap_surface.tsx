import type { ComponentProps } from 'react';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import styles from './swap_surface.module.css';

interface SwapSurfaceProps extends ComponentProps<typeof AccentSurface> {
  /** The one that is chosen among several. */
  readonly highlighted: boolean;
}

/** A card, or a row of a list, that can be the chosen one. */
export function SwapSurface({ highlighted, ...surface }: SwapSurfaceProps) {
  return (
    <div className={styles.frame} data-highlighted={highlighted} data-variant={surface.variant}>
      <AccentSurface {...surface} isChosen={highlighted} />
    </div>
  );
}
