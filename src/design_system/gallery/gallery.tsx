import { type ComponentType, useLayoutEffect, useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import styles from './gallery.module.css';
import { GalleryPhone } from './gallery_phone';

export interface GalleryPageProps {
  /** That of the phone which the page is drawn on; Zano on the first one, which is in no coin's accent. */
  readonly coin: CoinType;
}

/**
 * The pages of the gallery: every file `NAME.gallery.tsx` anywhere in the app, whose default export draws a
 * component in all its states. What a page draws stands on a phone's screen, once for each coin.
 *
 * A screen that differs from chain to chain takes the phone's coin, so that one file shows it on all eight. Give it
 * what the chain brings with it: kinds of addresses, an account that isn't active yet, tokens, stakes.
 *
 *     export default function Receive({ coin }: GalleryPageProps) {
 *       return <ReceiveView coin={coin} address={sampleAddresses[coin.name]} assets={sampleAssets(coin)} />;
 *     }
 */
const pages = new Map(
  Object.entries(
    import.meta.glob<ComponentType<GalleryPageProps>>('../../**/*.gallery.tsx', {
      eager: true,
      import: 'default',
    }),
  ).map(([path, Page]) => [path.replace(/.*\/(.*)\.gallery\.tsx/, '$1'), Page]),
);

const choices = {
  page: [...pages.keys()],
  width: ['320', '360', '412'],
  height: ['780', '640', '2000'],
  textScale: ['1', '1.3'],
  direction: ['ltr', 'rtl'],
} as const;
type Setting = keyof typeof choices;
const settings = Object.keys(choices) as Setting[];

/** What is chosen stands in the address: so it survives a reload, and a test can open what it wants to see. */
export function Gallery() {
  const [query, setQuery] = useState(() => new URLSearchParams(location.search));
  const chosen = (setting: Setting) => query.get(setting) ?? choices[setting][0] ?? '';
  const choose = (setting: Setting, value: string) => {
    const changed = new URLSearchParams(query);
    changed.set(setting, value);
    history.replaceState(null, '', `?${changed}`);
    setQuery(changed);
  };
  const textScale = chosen('textScale');
  useLayoutEffect(() => {
    document.documentElement.style.fontSize = `${Number(textScale) * 100}%`;
  }, [textScale]);

  const Page = pages.get(chosen('page'));
  const [width, height] = [Number(chosen('width')), Number(chosen('height'))];
  return (
    <>
      <header className={styles.settings}>
        {settings.map((setting) => (
          <label key={setting}>
            {setting}{' '}
            <select value={chosen(setting)} onChange={({ target }) => choose(setting, target.value)}>
              {choices[setting].map((value) => (
                <option key={value}>{value}</option>
              ))}
            </select>
          </label>
        ))}
      </header>
      <div className={styles.phones}>
        {[null, ...CoinType.values].map((coin) => (
          <GalleryPhone
            key={`${coin?.name} ${chosen('page')}`}
            coin={coin}
            width={width}
            height={height}
            direction={chosen('direction')}
          >
            {Page && <Page coin={coin ?? CoinType.zano} />}
          </GalleryPhone>
        ))}
      </div>
    </>
  );
}
