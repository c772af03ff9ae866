/*
 * Shows the QR components side by side in the gallery with fixed inputs. Two samples go through
 * QrHeroCard, one sized in pixels and one by a CSS length, and the last uses AddressQr without a
 * logo.
 */
import { CoinType } from '#/core/coins/coin_type';
import { Sample, Samples } from '../gallery/samples';
import { coinLogo } from '../theme/coin_pictures';
import { AddressQr } from './address_qr';
import { QrHeroCard } from './qr_hero_card';

const address = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
/**
 * Repeating the 14 characters six times makes an 84-character memo, so the code gets denser. The
 * whole text still stays far below 1273 bytes, so drawCode keeps level H and the logo may cover
 * the middle.
 */
const request = `zcash:u1l8xunezsvhq8fgzfl7404m450nwnd76zshscn6nfys7vyz2ywyh4cc5daaq0c7q2su5lqfh23sp7fkf3kt27ve5948mzpfdvckzaect2jtte308mkwlycj2u0eac077wu70vqcetkxf?amount=1.5&memo=${'SW52b2ljZSA0Mg'.repeat(6)}`;

function Logo({ coin }: { coin: CoinType }) {
  return <img src={coinLogo(coin)} width={48.96} height={48.96} alt="" />;
}

export default function QrCodes() {
  return (
    <Samples>
      <Sample title="An address with a logo">
        <QrHeroCard data={address} size={260} centerLogo={<Logo coin={CoinType.bitcoin} />} />
      </Sample>
      <Sample title="A payment request, by the width of the screen">
        <QrHeroCard
          data={request}
          size="clamp(176px, 64cqw, 260px)"
          centerLogo={<Logo coin={CoinType.zcash} />}
        />
      </Sample>
      <Sample title="Plain">
        <div style={{ display: 'flex' }}>
          <AddressQr data={address} size={140} padding={12} />
        </div>
      </Sample>
    </Samples>
  );
}
