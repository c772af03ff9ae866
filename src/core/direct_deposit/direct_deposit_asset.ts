import type { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CoinType } from '../coins/coin_type';

/** What can be sent to a Zano wallet by way of a swap partner. */
export class DirectDepositAsset {
  static readonly btc = new DirectDepositAsset('BTC', nativeAsset(CoinType.bitcoin), 'Bitcoin');
  static readonly eth = new DirectDepositAsset('ETH', VerifiedAssets.ethereum, 'Ethereum');
  static readonly usdtEth = new DirectDepositAsset(
    'USDT_ETH',
    VerifiedAssets.usdtOnEthereum.copyWith({ name: 'Tether' }),
    'Ethereum (ERC-20)',
  );
  static readonly usdcEth = new DirectDepositAsset(
    'USDC_ETH',
    VerifiedAssets.usdcOnEthereum,
    'Ethereum (ERC-20)',
  );
  static readonly bch = new DirectDepositAsset('BCH', nativeAsset(CoinType.bitcoinCash), 'Bitcoin Cash');

  /** In the order of all lists. */
  static readonly values: readonly DirectDepositAsset[] = [
    DirectDepositAsset.btc,
    DirectDepositAsset.eth,
    DirectDepositAsset.usdtEth,
    DirectDepositAsset.usdcEth,
    DirectDepositAsset.bch,
  ];

  private constructor(
    /** In the partner's answers and in what is stored. */
    readonly code: string,
    readonly asset: Asset,
    readonly network: string,
  ) {}

  get ticker(): string {
    return this.asset.ticker;
  }
}
