import { memo, type ReactNode, useEffect, useState } from 'react';
import { imageCacheToken } from '#/core/images/image_cache';
import { sl } from '#/toolkit/locator';
import styles from './asset_logo.module.css';
import { firstCharacter } from './first_character';

interface RoundLogoProps {
  /** The address of a picture that the app ships. */
  readonly logoAsset: string | null;
  /** That of one on the network, for want of the other. */
  readonly logoUrl: string | null;
  /** Its first letter stands in while there is no picture. */
  readonly ticker: string;
  readonly size: number;
}

/** The round picture of something that has a ticker. */
export function RoundLogo({ logoAsset, logoUrl, ticker, size }: RoundLogoProps) {
  const monogram = <Monogram ticker={ticker} />;
  return (
    <span className={styles.logo} style={{ '--size': `${size}px` }}>
      {logoAsset ? (
        <Picture key={logoAsset} address={logoAsset} substitute={monogram} />
      ) : logoUrl ? (
        <NetworkPicture key={logoUrl} url={logoUrl} substitute={monogram} />
      ) : (
        monogram
      )}
    </span>
  );
}

const Monogram = memo(function Monogram({ ticker }: { ticker: string }) {
  return (
    <span className={styles.monogram} aria-hidden="true">
      {firstCharacter(ticker)}
    </span>
  );
});

function Picture({ address, substitute }: { address: string; substitute: ReactNode }) {
  const [hasFailed, setHasFailed] = useState(false);
  return hasFailed ? (
    substitute
  ) : (
    <img className={styles.picture} src={address} alt="" onError={() => setHasFailed(true)} />
  );
}

function NetworkPicture({ url, substitute }: { url: string; substitute: ReactNode }) {
  const images = sl.get(imageCacheToken);
  const [address, setAddress] = useState(() => images.loaded(url));
  useEffect(() => {
    let isShown = true;
    void images.load(url).then((loaded) => isShown && setAddress(loaded));
    return () => {
      isShown = false;
    };
  }, [images, url]);
  return address ? <Picture address={address} substitute={substitute} /> : substitute;
}
