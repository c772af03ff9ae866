/*
 * Shows the view of connected sites in the gallery, once with two made-up sites and once with
 * none, without a wallet or a store.
 */
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ConnectedSitesView } from './connected_sites_view';
import type { SiteGrant } from './site_grants_of';

const press = () => {};
const address = sampleAddresses.zano;
/**
 * The second host is long and starts like a bank's, so the sample shows how the row treats a name
 * whose telling part is at its end.
 */
const sites: readonly SiteGrant[] = [
  {
    origin: 'https://trade.zano.org',
    host: 'trade.zano.org',
    address,
    permissions: ['Address', 'Balance', 'History'],
  },
  {
    origin: 'https://login.your-bank.com.session-8fd02c19a7.example',
    host: 'login.your-bank.com.session-8fd02c19a7.example',
    address,
    permissions: ['Account access'],
  },
];

export default function ConnectedSites({ coin }: GalleryPageProps) {
  // The length is both key and title ("2 sites", "0 sites"), so the lists must differ in length.
  return (
    <Samples>
      {[sites, []].map((sites) => (
        <Sample key={sites.length} title={`${sites.length} sites`}>
          <div style={{ height: 420, margin: '0 -20px' }}>
            <ConnectedSitesView coin={coin} sites={sites} onDisconnect={press} onBack={press} />
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
