/*
 * Lays out sample addresses through both address components, to compare by eye how they use their
 * room. `AddressLine` comes first, with and without emphasis and in narrow boxes, then
 * `FullAddress`, once with heavier ends and once growing and selectable. The address itself is the
 * React key, so the lists must hold no duplicates.
 */
import { Sample, Samples } from '../gallery/samples';
import { AddressLine } from './address_line';
import { FullAddress } from './full_address';

/**
 * Its prefix is what a line gives up first: `fitAddressLine` tries the body alone before it puts
 * "…" into the middle.
 */
const bitcoinCash = 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
const monero =
  '44AFFq5kSiGBoZ4NMDwYtN18obc8AemS33DsVyhBWjNjwJAKnh3fZ1bg4Et8CDJzHtW8pJ5jXW9zVpFKYZ3bBRw9NHrvcw2';
const zcash =
  'u1l8xunezsvhq8fgzfl7404m450nwnd76zshscn6nfys7vyz2ywyh4cc5daaq0c7q2su5lqfh23sp7fkf3kt27ve5948mzpfdvckzaect2jtte308mkwlycj2u0eac077wu70vqcetkxf';
const addresses = ['@alice', '0x52908400098527886E0F7030069857D2E4169EE7', bitcoinCash, monero];

/**
 * Beside the label, `minWidth: 0` lets the flex item become narrower than its content, which by
 * default it would not.
 */
export default function Addresses() {
  return (
    <Samples>
      <Sample title="On one line">
        {addresses.map((address) => (
          <AddressLine key={address} address={address} emphasisChars={6} className="body-medium" />
        ))}
      </Sample>
      <Sample title="Beside a label, without emphasis">
        {addresses.map((address) => (
          <div key={address} className="body-medium" style={{ display: 'flex', gap: 12 }}>
            <span style={{ flex: 'none' }}>To:</span>
            <div style={{ flex: 1, minWidth: 0, textAlign: 'end' }}>
              <AddressLine address={address} emphasisChars={0} />
            </div>
          </div>
        ))}
      </Sample>
      <Sample title="In little room">
        <div style={{ display: 'flex', gap: 12 }}>
          {[64, 90, 130].map((width) => (
            <div key={width} style={{ width }}>
              <AddressLine address={bitcoinCash} emphasisChars={6} className="body-small" />
            </div>
          ))}
        </div>
      </Sample>
      <Sample title="Every character">
        {[...addresses, zcash].map((address) => (
          <div key={address} style={{ padding: '6px 0' }}>
            <FullAddress address={address} accentColor="#fff" accentWeight={700} className="body-medium" />
          </div>
        ))}
      </Sample>
      <Sample title="Every character, growing, to be selected">
        {[...addresses, zcash].map((address) => (
          <div key={address} style={{ padding: '6px 0' }}>
            <FullAddress
              address={address}
              accentColor="var(--accent-primary)"
              growTo={15}
              selectable
              className="body-small"
            />
          </div>
        ))}
      </Sample>
    </Samples>
  );
}
