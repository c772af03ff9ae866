import type { ComponentProps } from 'react';
import styles from './hero_surface.module.css';

/** The most colourful surface of a screen: the deep colours of the accent, with a sheen where the coin has one. */
export function HeroSurface({ className = '', children, ...props }: ComponentProps<'div'>) {
  return (
    <div {...props} className={`${styles.surface} ${className}`}>
      <div className={styles.sheen} />
      {children}
    </div>
  );
}
