/*
 * Gallery samples of the parts that show networks. The same grid, with a tile for each coin,
 * stands in three fixed heights to show how its rows adapt to the room. The rows come in their
 * variants: one that opens, one without wallets, one for later, and two without a coin.
 */
import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { TrustChip } from '#/features/wallets/presentation/trust_chip';
import { NetworkMessages } from '#/l10n/network_messages';
import { NetworkGrid } from './network_grid';
import { NetworkRow } from './network_row';
import { NetworkTile } from './network_tile';

function Grid({ height }: { height: number }) {
  // The negative margin lets the grid reach 20px further on both sides.
  return (
    <div style={{ height, margin: '0 -20px' }}>
      <NetworkGrid>
        {CoinType.values.map((coin) => (
          <NetworkTile key={coin.name} coin={coin} onTap={() => {}} />
        ))}
      </NetworkGrid>
    </div>
  );
}

/**
 * Holds the open state itself, because `NetworkRow` only shows what `isOpen` says. Without this a
 * tap would change nothing.
 */
function OpeningRow({ coin }: { coin: CoinType }) {
  const [isOpen, setOpen] = useState(false);
  return <NetworkRow title={coin.displayName} coin={coin} isOpen={isOpen} onTap={() => setOpen(!isOpen)} />;
}

export default function NetworkParts() {
  return (
    <Samples>
      <Sample title="Much room">
        <Grid height={500} />
      </Sample>
      <Sample title="Little room">
        <Grid height={340} />
      </Sample>
      <Sample title="Too little room">
        <Grid height={200} />
      </Sample>
      <Sample title="Rows">
        <OpeningRow coin={CoinType.monero} />
        <NetworkRow title="Without wallets" coin={CoinType.bitcoinCash} />
        <NetworkRow title="Later" coin={CoinType.solana} isComingSoon />
        <NetworkRow title="A picture" imageAsset="/icons/app_icon.svg" />
        <NetworkRow title="Another network" />
      </Sample>
      <Sample title="Trust">
        <TrustChip label={NetworkMessages.keysOnDevice} />
      </Sample>
    </Samples>
  );
}
