/*
 * Builds a gallery page that shows the sheets of the swap screens side by side, without opening
 * any of them. One sample state for the page's coin feeds the asset picker and the quotes, while
 * wallets and contacts are made up here. The local helpers `tall` and `quotes` wrap the content in
 * the two kinds of sheet. Callbacks do nothing, so a tap changes no data that the page handed in.
 */
import type { ReactNode } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { WalletRecord } from '#/core/registry/wallet_record';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { SwapAssetRow } from '#/design_system/assets/swap_asset_row';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { SendSheetShell } from '#/design_system/payment/send_sheet_shell';
import { longestAsset, sampleSwapOf } from '../../testing/sample_swaps';
import { SwapAssetPicker } from '../asset_picker/swap_asset_picker';
import { SwapPickerAssets } from '../asset_picker/swap_picker_assets';
import { SwapQuotes } from '../quotes/swap_quotes';
import { SwapRateTypeInfo } from '../rate/show_swap_rate_type_info';
import type { UnifiedSwapState } from '../unified_swap_state';
import { PaidWalletPicker } from '../wallets/paid_wallet_picker';
import { PayingWalletPicker } from '../wallets/paying_wallet_picker';
import { SwapSheet } from './swap_sheet';

const nothing = () => {};
/**
 * Stands in for reading the clipboard, which is asynchronous, and so resolves to null instead of
 * returning it.
 */
const noText = async () => null;
/**
 * The fixed height gives the sheet something to fill, as its content takes what is left and
 * scrolls by itself. `low` has none and grows with its content.
 */
const sheet = { display: 'flex', height: 600, margin: '0 -20px' } as const;
const low = { display: 'grid', margin: '0 -20px' } as const;

/**
 * Balances follow from the length of the ticker, so that rows with and without money both occur:
 * `USDC` has four letters and gets the large one, `TDUSD` has five and gets 0n.
 */
const buildRow = (asset: SwapAsset) => (
  <SwapAssetRow
    assetKey={asset.key}
    asset={swapFormattingAsset(asset)}
    logo={<SwapAssetLogo asset={asset} size={34} />}
    network={asset.networkLabel}
    selected={asset.ticker === 'TDUSD'}
    balance={asset.ticker.length % 2 === 0 ? 123_456_789_012_345n : 0n}
    onTap={nothing}
  />
);

/** Whatever the swap screens open above themselves. */
export default function SwapSheets({ coin }: GalleryPageProps) {
  const state = sampleSwapOf(coin, { catalogue: [longestAsset] });
  const assets = new SwapPickerAssets({ coin, opposite: state.from, catalogue: state.catalogue });
  // The name doubles as the id, which is why `activeWalletId` below is a display name. Two wallets
  // in one list therefore need different names.
  const wallet = (displayName: string, of: CoinType, balanceAtomic: bigint | null) =>
    new WalletRecord({
      id: displayName,
      displayName,
      coin: of,
      createdAt: 0,
      receiveAddress: sampleAddresses[of.name],
      swapPayoutAddress: sampleAddresses[of.name],
      balanceAtomic,
    });
  // The second wallet tries a long name together with a balance that is null, which is not the
  // same as 0n.
  const wallets = [
    wallet('Everyday wallet', coin, 1_234_567_890_123n),
    wallet('Savings for the boat that we looked at last summer', coin, null),
  ];
  // Has to differ from the page's coin: Zano gets Monero, and all others, Monero included, get
  // Zano.
  const other = coin === CoinType.zano ? CoinType.monero : CoinType.zano;
  // Both contacts come from the same sample, so the second overrides the id as well as the texts.
  const contacts = [
    sampleContact(coin),
    sampleContact(coin, {
      id: 'b',
      name: 'Somebody whose name is much longer than any phone',
      alias: 'somebody',
    }),
  ];
  // The variants are copies of one state, so they differ only in the fields passed to `copyWith`:
  // no quotes while quoting, then no quotes with an error.
  const quotes = (title: string, shown: UnifiedSwapState) => (
    <Sample title={title}>
      <div style={low}>
        <SendSheetShell title="Compare quotes">
          <SwapQuotes state={shown} onSelected={nothing} onRateTypeChanged={nothing} onRateInfo={nothing} />
        </SendSheetShell>
      </div>
    </Sample>
  );
  const tall = (title: string, label: string, content: ReactNode) => (
    <Sample title={title}>
      <div style={sheet}>
        <SwapSheet title={label} onClose={nothing}>
          {content}
        </SwapSheet>
      </div>
    </Sample>
  );
  return (
    <Samples>
      {tall('Assets', 'Select asset', <SwapAssetPicker assets={assets} buildRow={buildRow} />)}
      {quotes('Quotes', state)}
      {quotes('Quotes on their way', state.copyWith({ quotes: [], quoting: true }))}
      {quotes(
        'No quotes',
        state.copyWith({ quotes: [], quoteError: 'No provider can quote this pair right now.' }),
      )}
      {tall(
        'Who pays',
        'Send from',
        <PayingWalletPicker
          wallets={[...wallets, wallet('Other coins', other, 0n)]}
          externalOption
          activeWalletId="Everyday wallet"
          emptyText=""
          onPick={nothing}
        />,
      )}
      {tall(
        'Who is paid',
        'Receive to',
        <PaidWalletPicker
          wallets={wallets}
          contacts={contacts}
          aliases={null}
          readClipboard={noText}
          onPick={nothing}
        />,
      )}
      <Sample title="What the rates mean">
        <div style={low}>
          <SwapRateTypeInfo />
        </div>
      </Sample>
    </Samples>
  );
}
