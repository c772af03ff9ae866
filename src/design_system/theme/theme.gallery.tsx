/*
 * Shows the theme on one page: accent colours, tints, the hero surface, text styles, coin
 * pictures, and the cards, dialogs and buttons that come from global classes. The page sets no
 * accent itself, so the swatches, the tints and the hero surface take theirs from whatever lies
 * around it. The coin pictures don't depend on that: they run through every coin, with `null`
 * first for the app's icon, which gets no background.
 */
import { CoinType } from '#/core/coins/coin_type';
import { Sample, Samples } from '../gallery/samples';
import { coinBackground, coinLogo } from './coin_pictures';
import { HeroSurface } from './hero_surface';
import { tint } from './tint';

/**
 * The first entry is both the class of the paragraph and its React key, so it must be unique and
 * spelled as in the style sheet.
 */
const roles = [
  ['display-large', '12.345 ZANO'],
  ['display-medium', 'Display medium'],
  ['display-small', 'Display small'],
  ['headline-large', 'Headline large'],
  ['headline-medium', 'Headline medium'],
  ['headline-small', 'Headline small'],
  ['title-large', 'Title large'],
  ['title-medium', 'Title medium'],
  ['title-small', 'Title small'],
  ['body-large', 'Body large: your coins are yours alone.'],
  ['body-medium', 'Body medium: nobody else can move them.'],
  ['body-small', 'Body small: keep your phrase offline.'],
  ['label-large', 'Label large'],
  ['label-medium', 'Label medium'],
  ['label-small', 'Label small'],
] as const;

/**
 * Each name is the end of a property that `coinAccent` sets: "deep" is drawn as
 * `var(--accent-deep)`. A name without such a property would leave its swatch empty. The grid has
 * eight columns for these eight names, so a ninth would begin a second row.
 */
const colors = [
  'primary-light',
  'primary',
  'glow',
  'primary-dark',
  'deep',
  'dark-shade-3',
  'dark-shade-2',
  'dark-shade-1',
];

/** A quiet grey-blue, a plain grey, two darks and a border. */
const tints = [0xff8b91a1, 0xff808080, 0x8c070e1e, 0xff14284a, 0x66285aa0].map(tint);

/**
 * The five tints pass through all branches of `tint`. The first and the last turn their hue with
 * the accent, the last at an opacity of 0x66/255 = 40%. The plain grey has a saturation of 0 and
 * stays as it is. The two darks have a lightness of about 0.07 and 0.18, so they become dark
 * shades 1 and 2. They are computed once, when the module loads, and still follow the accent,
 * because the strings refer to its properties. Those strings are also the React keys, so two equal
 * colours would clash.
 */
export default function Theme() {
  return (
    <>
      <header className="app-bar">
        <span />
        App bar
      </header>
      <Samples>
        <div style={{ display: 'grid', gridTemplateColumns: 'repeat(8, 1fr)', height: 32 }}>
          {colors.map((color) => (
            <span key={color} style={{ background: `var(--accent-${color})` }} />
          ))}
        </div>
        <Sample title="Tints">
          <div style={{ display: 'grid', gridTemplateColumns: 'repeat(5, 1fr)', height: 32 }}>
            {tints.map((color) => (
              <span key={color} style={{ background: color }} data-tint />
            ))}
          </div>
        </Sample>
        <Sample title="Hero surface">
          <HeroSurface style={{ height: 140, padding: 20, borderRadius: 24 }}>
            <p className="display-large">$1,204</p>
          </HeroSurface>
        </Sample>
        <div>
          {roles.map(([role, text]) => (
            <p key={role} className={role}>
              {text}
            </p>
          ))}
        </div>
        <Sample title="Pictures of the coins">
          <div style={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 8 }}>
            {[null, ...CoinType.values].map((coin) => (
              <div
                key={coin?.name ?? 'none'}
                style={{
                  display: 'grid',
                  placeItems: 'center',
                  height: 56,
                  background: coin ? `center / cover url(${coinBackground(coin)})` : undefined,
                  borderRadius: 12,
                }}
              >
                <img src={coinLogo(coin)} width={28} height={28} alt="" />
              </div>
            ))}
          </div>
        </Sample>
        <Sample title="Card and divider">
          <section className="card" style={{ padding: 16 }}>
            <p className="title-medium">Node</p>
            <hr style={{ margin: '12px 0' }} />
            <p className="body-medium">Connected</p>
          </section>
        </Sample>
        <Sample title="Dialog">
          <section className="dialog">
            <h2>Leave this page?</h2>
            <p>What you have typed is lost.</p>
            <div style={{ display: 'flex', justifyContent: 'end', marginTop: 24 }}>
              <button type="button" className="text-button" data-ripple>
                Cancel
              </button>
              <button type="button" className="filled-button" data-ripple>
                Leave
              </button>
            </div>
          </section>
        </Sample>
        <Sample title="Raised button">
          <button type="button" className="raised-button" data-ripple>
            Save
          </button>
        </Sample>
        <Sample title="Raised button, disabled">
          <button type="button" className="raised-button" disabled>
            Save
          </button>
        </Sample>
      </Samples>
    </>
  );
}
