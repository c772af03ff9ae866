import { etherPriceFeed } from '#/config/deployment';
import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import { tronAddressBytes, tronAddressOf } from '#/core/address/codecs/tron_address';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { keccak256 } from '#/core/crypto/keccak256';
import { etherAddress } from '#/features/swap/domain/bridge/payout_destinations';
import type { ContractChain, ContractLog } from '../../services/contract_chain';
import type { ReceivedPayment } from '../../services/paying_chain';
import practiceBridge from './practice_bridge.json';

const account = Buffer.from('b41d6e00000000000000000000000000b41d6e01', 'hex');
const composer = 'b41d6e00000000000000000000000000b41d6e02';

/** Where the contracts lie. The app takes deposits to no others. */
export const bridgeAddresses = {
  ethereumRouter: toEip55Address(account.toString('hex')),
  tronRouter: tronAddressOf(account),
  /** What Tron's router sends to. */
  composer: toEip55Address(composer),
} as const;

const depositedTopic = `0x${Buffer.from(
  keccak256(new TextEncoder().encode('Deposited(address,address,uint256,bytes)')),
).toString('hex')}`;

/** In the order in which the contract keeps them. A test can change each; the next step of the orders puts them there. */
interface RouterState {
  paused: bigint;
  maxPayloadBytes: bigint;
  ethRecipientAddress: bigint;
  /** Of ether, with 8 decimals, and when it was set, in seconds. */
  price: bigint;
  pricedAt: bigint;
  /** What a swap gives, in basis points of the price. */
  yield: bigint;
  /** What Tron's quote names: in sun, and in USDT. */
  fee: bigint;
  most: bigint;
  /** The token that comes in without a swap. */
  token: bigint;
}

export interface ContractDeposit extends ReceivedPayment {
  readonly envelope: Uint8Array;
}

/** Router, vault and price feed of one chain. */
export class BridgeContracts {
  readonly state: RouterState;
  readonly #chain: ContractChain;
  readonly #isTron: boolean;
  #there = '';

  constructor(chain: ContractChain, kind: 'ethereum' | 'tron') {
    this.#chain = chain;
    this.#isTron = kind === 'tron';
    const token = this.#isTron
      ? Buffer.from(tronAddressBytes(VerifiedAssets.usdtOnTron.contract ?? ''))
          .toString('hex')
          .slice(2)
      : (VerifiedAssets.usdcOnEthereum.contract ?? '').slice(2);
    this.state = {
      paused: 0n,
      maxPayloadBytes: 4_096n,
      ethRecipientAddress: BigInt(bridgeAddresses.composer),
      price: 0n,
      pricedAt: 0n,
      yield: 9_990n,
      fee: 5_000_000n,
      most: 50_000_000_000n,
      token: BigInt(`0x${token}`),
    };
  }

  get router(): string {
    return this.#isTron ? bridgeAddresses.tronRouter : bridgeAddresses.ethereumRouter;
  }

  /** Puts the contracts there as they are to be now, unless they are, or their node may have begun anew. */
  async put(dollarsForEther: number, isCertain = false): Promise<void> {
    const wanted = [dollarsForEther, ...Object.values(this.state)].join();
    if (wanted === this.#there && !isCertain) {
      return;
    }
    const usual = {
      price: BigInt(Math.round(dollarsForEther * 1e8)),
      pricedAt: BigInt(Math.trunc(Date.now() / 1000)),
    };
    const words = Object.values({
      ...this.state,
      price: this.state.price || usual.price,
      pricedAt: this.state.pricedAt || usual.pricedAt,
    });
    const places = this.#isTron ? [this.router] : [this.router, etherPriceFeed];
    for (const place of places) {
      await this.#chain.putContract(place, practiceBridge.deployedBytecode, words);
    }
    this.#there = wanted;
  }

  /** The oldest first. */
  async deposits(): Promise<readonly ContractDeposit[]> {
    const logs = await this.#chain.logsOf(this.router);
    return logs.filter(({ topics }) => topics[0] === depositedTopic).map((log) => this.#read(log));
  }

  #read({ data, topics: [, token = '', beneficiary = ''], txId }: ContractLog): ContractDeposit {
    const bytes = Buffer.from(data.slice(2), 'hex');
    const numberAt = (place: number) => BigInt(`0x${bytes.toString('hex', place, place + 32)}`);
    const start = Number(numberAt(32)) + 32;
    const contract = this.#address(token);
    return {
      txId,
      contract: contract === etherAddress ? null : contract,
      amount: numberAt(0),
      confirmations: 1,
      payer: this.#address(beneficiary),
      envelope: bytes.subarray(start, start + Number(numberAt(start - 32))),
    };
  }

  #address(word: string): string {
    const digits = word.slice(-40);
    return this.#isTron ? tronAddressOf(Buffer.from(digits, 'hex')) : `0x${digits}`;
  }
}
