import type { CSSProperties } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { accentForCoin, type CoinAccentTheme } from './coin_accent_theme';

const accentStyles = new Map(
  [null, ...CoinType.values].map((coin) => [coin, propertiesOf(accentForCoin(coin))]),
);

/**
 * The accent of a coin, or the app's own where there is none, for the `style` of any element. Everything inside
 * that element is drawn in it, and nothing has to render again when it changes:
 *
 *     <li style={coinAccent(CoinType.monero)}>…</li>
 *     .title { color: var(--accent-primary); }
 */
export function coinAccent(coin: CoinType | null): CSSProperties | undefined {
  return accentStyles.get(coin);
}

/**
 * Makes the accent's properties colours for the browser: it then blends them when the accent changes, and draws
 * what lies in no accent in the app's own. To be called once, when the page starts.
 */
export function registerAccent(): void {
  for (const [name, initialValue] of Object.entries(propertiesOf(accentForCoin(null)))) {
    const syntax = name === '--accent-tint-angle' ? '<number>' : '<color>';
    CSS.registerProperty({ name, syntax, inherits: true, initialValue: `${initialValue}` });
  }
}

/** An absent end or sheen is one that can't be seen, so that the blend with another accent starts from there. */
function propertiesOf(accent: CoinAccentTheme): CSSProperties {
  return {
    '--accent-primary': accent.primary,
    '--accent-primary-dark': accent.primaryDark,
    '--accent-primary-light': accent.primaryLight,
    '--accent-glow': accent.glow,
    '--accent-glow-half': accent.glowHalf,
    '--accent-fill-top': accent.fillTop,
    '--accent-fill-bottom': accent.fillBottom,
    '--accent-deep': accent.deep,
    '--accent-deep-end': accent.deepEnd ?? accent.deep,
    '--accent-sheen': accent.sheen ?? 'transparent',
    '--accent-background': accent.background,
    '--accent-dark-shade-1': accent.darkShade1,
    '--accent-dark-shade-2': accent.darkShade2,
    '--accent-dark-shade-3': accent.darkShade3,
    '--accent-tint-angle': accent.tintAngle,
  };
}
