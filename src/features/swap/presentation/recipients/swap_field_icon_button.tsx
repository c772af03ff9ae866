import type { ComponentProps } from 'react';
import { IconButton } from '#/design_system/controls/icon_button';
import styles from './swap_field_icon_button.module.css';

interface SwapFieldIconButtonProps
  extends Pick<ComponentProps<typeof IconButton>, 'label' | 'icon' | 'viewKey' | 'onPressed'> {
  /** In the coin's colour, for what is done most. */
  readonly isAccented?: boolean;
}

/** At the end of a `SwapTextField`. */
export function SwapFieldIconButton({ isAccented = false, ...button }: SwapFieldIconButtonProps) {
  return <IconButton {...button} size={20} className={isAccented ? styles.accented : styles.quiet} />;
}
