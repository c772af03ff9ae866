import type { CoinName, CoinType } from '#/core/coins/coin_type';

interface HeroColors {
  /** Lower end of the hero surfaces' gradient. */
  readonly deepEnd?: string;
  /** Translucent light over the hero surfaces. */
  readonly sheen?: string;
}

/** The colours of one coin. */
export interface CoinAccentTheme extends HeroColors {
  readonly primary: string;
  readonly primaryDark: string;
  readonly primaryLight: string;
  readonly glow: string;
  readonly glowHalf: string;
  /** Both ends of the gradient below white text. The accent's other colours are too pale for that. */
  readonly fillTop: string;
  readonly fillBottom: string;
  readonly deep: string;
  readonly background: string;
  readonly darkShade1: string;
  readonly darkShade2: string;
  readonly darkShade3: string;
  /** By how many degrees `tint` turns the hue of a colour that was drawn for blue. */
  readonly tintAngle: number;
}

const defaultAccent = accent(
  0,
  '#2f9dff',
  '#0a63d6',
  '#46acff',
  '#1f84f0',
  ['#007ac9', '#006ad4'],
  '#1a55c4',
);

const accents: Record<CoinName, CoinAccentTheme> = {
  zano: accent(0, '#0094f8', '#0078cc', '#38b0ff', '#0094f8', ['#007bc6', '#006ccd'], '#1a55c4'),
  monero: accent(174, '#ff6600', '#d95500', '#ff9a3c', '#ff6600', ['#bd5900', '#bf4600'], '#9c3b00'),
  bitcoin: accent(183, '#f7931a', '#d97b0a', '#ffb347', '#f7931a', ['#ac6500', '#a55600'], '#a05a08'),
  ethereum: accent(24, '#627eea', '#4a63c9', '#8b9ff0', '#627eea', ['#6072bf', '#4c64ce'], '#3b4fb0'),
  zcash: accent(192, '#f4b728', '#d69c12', '#ffd166', '#f4b728', ['#9a6f00', '#8f6508'], '#b8860b', {
    deepEnd: '#8f6508',
    sheen: '#ffd16638',
  }),
  tron: accent(145, '#e11222', '#b80e1b', '#ff4d5a', '#e11222', ['#e12c42', '#db001c'], '#a50e1b'),
  bitcoinCash: accent(313, '#0ac18e', '#08a077', '#3ddba8', '#0ac18e', ['#00875a', '#007c4e'], '#0b9e74', {
    deepEnd: '#077a5a',
    sheen: '#66e8bf38',
  }),
  solana: accent(63, '#9945ff', '#7a2fe0', '#b57bff', '#9945ff', ['#9358d9', '#8f37f3'], '#6b2dd4', {
    deepEnd: '#3b1985',
    sheen: '#14f19533',
  }),
};

function accent(
  tintAngle: number,
  primary: string,
  primaryDark: string,
  primaryLight: string,
  glow: string,
  [fillTop, fillBottom]: readonly [string, string],
  deep: string,
  hero: HeroColors = {},
): CoinAccentTheme {
  return {
    primary,
    primaryDark,
    primaryLight,
    glow,
    glowHalf: `${glow}80`,
    fillTop,
    fillBottom,
    deep,
    ...hero,
    background: '#181818',
    darkShade1: '#1e1e1e',
    darkShade2: '#252525',
    darkShade3: '#2a2a2a',
    tintAngle,
  };
}

/** The accent of a coin, or the app's own where there is none. */
export function accentForCoin(coin: CoinType | null): CoinAccentTheme {
  return coin ? accents[coin.name] : defaultAccent;
}
