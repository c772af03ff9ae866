/*
 * Lays out the panel in its different states for the gallery, with made-up accounts and no bloc
 * behind it. All states are copies of the initial one, changed just where they differ.
 */
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import {
  DepositAddress,
  DirectDepositAccount,
  DirectDepositFee,
} from '#/core/direct_deposit/direct_deposit_account';
import { DirectDepositAsset } from '#/core/direct_deposit/direct_deposit_asset';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { DdDropdownView } from './dd_dropdown_view';
import { DirectDepositState } from './direct_deposit_state';

const { btc, usdcEth } = DirectDepositAsset;
/** A taproot address is as long as they get. */
const longest = 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr';

/**
 * Bitcoin gets the longest address, to show how it wraps. The others get the sample of their
 * chain's coin, or the bitcoin sample if the asset names no coin.
 */
const addresses = DirectDepositAsset.values.map((asset) => {
  const coin = asset.asset.chainCoin?.name ?? 'bitcoin';
  return new DepositAddress({ asset, address: asset === btc ? longest : sampleAddresses[coin] });
});
const account = new DirectDepositAccount({
  userId: 'u',
  addresses,
  fee: DirectDepositFee.usual,
  minSwapUsd: 5,
});

const { initial } = DirectDepositState;
const disabled = initial.copyWith({ phase: 'disabled' });
const enabled = initial.copyWith({ phase: 'enabled', account });
/**
 * The keys serve as titles. "The service is away" has a message too, so the offline note and the
 * error show together. The refusal is 340 characters without a blank, which tests the line
 * breaking.
 */
const states: Readonly<Record<string, DirectDepositState>> = {
  'An address for each coin': enabled,
  'One coin only': enabled.copyWith({
    account: account.copyWith({ addresses: addresses.filter(({ asset }) => asset === usdcEth) }),
  }),
  Off: disabled,
  'The service is away': disabled.copyWith({
    serviceDown: true,
    errorMessage: 'Could not reach Direct Deposit service',
  }),
  'Refused at length': disabled.copyWith({ errorMessage: `${'no_blank_anywhere'.repeat(20)}` }),
  'Being turned on': initial.copyWith({ phase: 'enabling' }),
  'Not known yet': initial,
};

/**
 * The buttons can be pressed, but the state stays.
 */
const press = () => {};

export default function DirectDeposit() {
  return (
    <Samples>
      {Object.entries(states).map(([title, state]) => (
        <Sample key={title} title={title}>
          <DdDropdownView state={state} onEnable={press} onTurnOff={press} />
        </Sample>
      ))}
    </Samples>
  );
}
