import { useEffect, useState } from 'react';
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { imageCacheToken } from '#/core/images/image_cache';
import { firstCharacter } from '#/design_system/assets/first_character';
import { sl } from '#/toolkit/locator';
import styles from './browser_bookmark_icon.module.css';

/** By the names under which bookmarks keep them. */
const shippedPictures: ReadonlyMap<string, string> = new Map([
  ['assets/icons/dapps/zebec-card.png', '/dapps/zebec_card.svg'],
  ['assets/icons/dapps/cardsrelay.png', '/dapps/cards_relay.svg'],
  ['assets/icons/dapps/cow-swap.png', '/dapps/cow_swap.svg'],
  ['assets/icons/dapps/revoke-cash.png', '/dapps/approvals.svg'],
]);

/** A small file can hold a picture that takes gigabytes to draw, and any page can name one as its icon. */
const mostPixels = 4_096 * 4_096;

type Icons = Pick<BrowserBookmark, 'name' | 'iconAsset' | 'iconUrl' | 'faviconUrl'>;

/** The first letter of a site, and its icon above that as soon as it is there. */
export function BrowserBookmarkIcon({ bookmark }: { bookmark: Icons }) {
  const { name, iconAsset, iconUrl, faviconUrl } = bookmark;
  const shipped = shippedPictures.get(iconAsset ?? '');
  const addresses = [iconUrl, faviconUrl].filter((address) => address !== null);
  return (
    <span className={styles.tile} aria-hidden="true">
      <span className={styles.monogram}>{firstCharacter(name.trim()).toUpperCase()}</span>
      {shipped ? (
        <img className={styles.picture} src={shipped} alt="" />
      ) : (
        <SitePicture key={addresses.join(' ')} addresses={addresses} />
      )}
    </span>
  );
}

/** The first of the pictures that can be had. */
function SitePicture({ addresses }: { addresses: readonly string[] }) {
  const images = sl.get(imageCacheToken);
  const [place, setPlace] = useState(0);
  const address = addresses[place];
  const [picture, setPicture] = useState(() => (address ? images.loaded(address) : null));
  const [isDrawable, setDrawable] = useState(false);
  useEffect(() => {
    if (!address) {
      return;
    }
    let isShown = true;
    void images.load(address).then((loaded) => {
      if (isShown) {
        setPicture(loaded);
        if (!loaded) {
          setPlace((place) => place + 1);
        }
      }
    });
    return () => {
      isShown = false;
    };
  }, [images, address]);
  const tryNext = () => {
    setPicture(null);
    setPlace(place + 1);
  };
  return (
    picture && (
      <img
        className={styles.picture}
        // Until its size is known it isn't drawn.
        style={{ visibility: isDrawable ? 'visible' : 'hidden' }}
        src={picture}
        alt=""
        onLoad={({ currentTarget: { naturalHeight, naturalWidth } }) =>
          naturalWidth * naturalHeight > mostPixels ? tryNext() : setDrawable(true)
        }
        onError={tryNext}
      />
    )
  );
}
