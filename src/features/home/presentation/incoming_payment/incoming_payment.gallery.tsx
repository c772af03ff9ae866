/*
 * Shows the incoming payment view in its different states for the coin chosen in the gallery. One
 * incoming sample transfer is the base, and each sample lays its own changes over a copy of it.
 * Samples that need notes, shielded pools or a token depend on what the chain and its sample data
 * offer.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { assetForId } from '#/core/assets/asset_for_id';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { IncomingPaymentView } from './incoming_payment_view';

// Runs when the module loads, so the sample assets are set up before the page looks them up by id.
initSampleAssets();

/**
 * Long enough to wrap over many lines, with blank lines inside, to show how the note card grows.
 */
const longNote =
  'Thank you for the dinner! The rest is for the tickets, for the flowers, and for what you lent me in spring.\n\nSee you on Sunday, and greetings to everybody. '.repeat(
    3,
  );

export default function IncomingPaymentGallery({ coin }: GalleryPageProps) {
  const received = sampleTransfers(coin).filter(({ incoming }) => incoming);
  const [first] = received;
  if (!first) {
    throw new Error('The sample has no incoming payment');
  }
  // The first incoming transfer in another asset than the base. Without one, the token sample is
  // left out below.
  const token = received.find(({ assetId }) => assetId !== first.assetId);
  const hasNotes = chainCapabilities[coin.name].onChainComment;
  // The privacy label is shown only for chains with shielded pools, where a transparent payment is
  // worth pointing out.
  const privacy = chainCapabilities[coin.name].shieldedPools ? ('transparent' as const) : null;
  // Each entry names only what differs from the base; the token entry passes a whole transfer as
  // its changes. A missing third item means that amounts are shown.
  const samples: readonly (readonly [title: string, changes: Partial<WalletTransfer>, hidden?: boolean])[] = [
    ['Just arrived', { privacy, comment: hasNotes ? 'Thank you for the dinner!' : '' }],
    ['On its way', { confirmations: 3 }],
    ['Final, and large', { confirmations: 40, amount: first.amount * 12_345_678_912n, privacy }],
    ...(hasNotes ? [['A long note', { comment: longNote }] as const] : []),
    ...(token ? [['A token', token] as const] : []),
    ['Hidden', { confirmations: 1 }, true],
  ];
  return (
    <Samples>
      {samples.map(([title, changes, hidden = false]) => {
        // The asset is looked up from the changed copy, not from the base, so that the token
        // sample has its own logo, ticker and decimals.
        const transfer = first.copyWith(changes);
        return (
          <Sample key={title} title={title}>
            <div style={{ margin: '0 -20px' }}>
              <IncomingPaymentView
                coin={coin}
                transfer={transfer}
                asset={assetForId(transfer.assetId)}
                usdPrice={31.37}
                hideAmounts={hidden}
                onViewTransaction={() => {}}
                onDone={() => {}}
              />
            </div>
          </Sample>
        );
      })}
    </Samples>
  );
}
