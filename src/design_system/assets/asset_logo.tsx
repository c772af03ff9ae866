import { memo, type ReactNode, useEffect, useState } from 'react';
import type { Asset } from '#/core/assets/asset';
import { logoAssetOf, logoUrlOf } from '#/core/assets/asset_logo';
import { imageCacheToken } from '#/core/images/image_cache';
import { sl } from '#/toolkit/locator';
import styles from './asset_logo.module.css';

interface AssetLogoProps {
  readonly asset: Asset;
  readonly size: number;
}

/** The round logo of a coin or token, or the first letter of its ticker. */
export function AssetLogo({ asset, size }: AssetLogoProps) {
  const logoAsset = logoAssetOf(asset);
  const logoUrl = logoUrlOf(asset);
  const monogram = <Monogram ticker={asset.ticker} />;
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

let characters: Intl.Segmenter | null = null;

/** As a person sees it: some characters are made of several code points. */
function firstCharacter(text: string): string {
  characters ??= new Intl.Segmenter();
  const [first] = characters.segment(text);
  return first?.segment ?? '?';
}
