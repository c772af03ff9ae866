/*
 * Shows the home card with stakes, without them, with hidden amounts and without a price.
 */
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sessionStakingAsset } from '../domain/session_staking_asset';
import { StakingHomeCard } from './staking_home_card';

/**
 * The two figures agree: 12,345.678912345 SOL at 31.37 dollars comes to 387,283.95 dollars.
 */
const stakes = { staked: 12_345_678_912_345n, fiatText: '$387,283.95', hideAmounts: false };
/**
 * Each key is both the title and the React key.
 */
const cards = {
  'No stakes': { ...stakes, staked: 0n },
  Stakes: stakes,
  'Amounts hidden': { ...stakes, hideAmounts: true },
  'No price': { ...stakes, fiatText: null },
};

export default function StakingHomeCardGallery() {
  return (
    <Samples>
      {Object.entries(cards).map(([title, card]) => (
        <Sample key={title} title={title}>
          <StakingHomeCard {...card} asset={sessionStakingAsset()} onTap={() => {}} />
        </Sample>
      ))}
    </Samples>
  );
}
