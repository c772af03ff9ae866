import { randomBytes } from 'node:crypto';
import { ed25519 } from '@noble/curves/ed25519.js';
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  createNoopSigner,
  createTransactionMessage,
  type EncodedAccount,
  getAddressDecoder,
  type Instruction,
  type MaybeEncodedAccount,
  type SignatureBytes,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
  type TransactionSigner,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  type ExtensionArgs,
  findAssociatedTokenPda,
  getCreateAssociatedTokenIdempotentInstruction,
  getMintEncoder,
  getMintToInstruction,
} from '@solana-program/token-2022';
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { CoinType } from '#/core/coins/coin_type';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import type { ReceivedPayment } from '../services/paying_chain';
import { blockhashLifetime, epochAt, firstSlot, slotsPerEpoch } from './chain_figures';
import { readTokenAccount } from './describe_account';
import { feeOf, lamportsOf } from './lamports';
import { lookupTableProgram, writeLookupTable } from './lookup_table';
import { SolanaRuntime, type TransactionRun } from './solana_runtime';
import { StakeRewards } from './stake_rewards';
import { stakeProgram } from './stake_state';
import { tokenPrograms } from './token_programs';
import { createValidators, type Validator } from './validators';
import { initializeVoteAccount, voteAccountLength, voteProgram } from './vote_account';
import { type WireTransaction, wireTransactionOf } from './wire_transaction';

const blockTimeMs = 400;
const systemProgram = '11111111111111111111111111111111' as Address;

export interface LandedTransaction extends TransactionRun {
  readonly wire: WireTransaction;
  readonly slot: number;
  /** In seconds. */
  readonly time: number;
  readonly fee: bigint;
}

/**
 * The chain behind one or more nodes, with the tokens that the app knows. It makes a block every 400 ms once it is
 * started, and whenever a test wants one. Strangers pay with what they have plenty of:
 *
 *     const chain = new SolanaChain();
 *     chain.pay(address, 1_000_000_000n); // is there at once
 *     chain.mine(151); // all transactions that were signed before have expired
 *     chain.validator('Orca').status = 'late';
 *     chain.endEpoch(); // two days pass at once
 */
export class SolanaChain {
  readonly validators = createValidators();
  readonly rewards = new StakeRewards(this.validators);
  readonly #runtime = new SolanaRuntime();
  readonly #strangersKey = ed25519.utils.randomSecretKey();
  /** One for each slot after the first. */
  readonly #blockhashes: string[] = [];
  readonly #waiting = new Map<string, WireTransaction>();
  /** By signature, oldest first. */
  readonly #landed = new Map<string, LandedTransaction>();
  /** What accounts were before a slot changed them, oldest first. */
  readonly #earlier = new Map<Address, { readonly slot: number; readonly account: MaybeEncodedAccount }[]>();
  readonly #changes = new BroadcastStream<ReadonlySet<Address>>();
  #slot = firstSlot;
  #timer: NodeJS.Timeout | undefined;

  constructor() {
    this.#runtime.setAccount(accountWith(this.stranger.address, 10n ** 18n));
    for (const { contract, decimals } of contractTokenSpecFor(CoinType.solana)?.builtInTokens ?? []) {
      this.addToken(contract ?? '', { decimals });
    }
    this.mine();
    this.#addVoteAccounts();
  }

  /** The accounts that a block has changed. */
  get changes(): Stream<ReadonlySet<Address>> {
    return this.#changes;
  }

  get slot(): number {
    return this.#slot;
  }

  get epoch(): number {
    return epochAt(this.#slot);
  }

  /** Signs what `send` is given. It may mint and freeze all tokens. */
  get stranger(): TransactionSigner {
    return createNoopSigner(getAddressDecoder().decode(ed25519.getPublicKey(this.#strangersKey)));
  }

  start(): void {
    this.#timer = setInterval(() => this.mine(), blockTimeMs);
  }

  stop(): void {
    clearInterval(this.#timer);
  }

  mine(count = 1): void {
    for (let block = 0; block < count; block += 1) {
      this.#slot += 1;
      const time = Math.floor(Date.now() / 1000);
      this.#runtime.setTime(this.#slot, time);
      const changed = new Set<Address>();
      for (const wire of this.#waiting.values()) {
        if (this.knowsBlockhash(wire.message.lifetimeToken, this.#slot - 1)) {
          this.#land(wire, time, changed);
        }
      }
      this.#waiting.clear();
      this.#blockhashes[this.#slot - firstSlot - 1] = getAddressDecoder().decode(randomBytes(32));
      if (changed.size > 0) {
        this.#changes.emit(changed);
      }
    }
  }

  /**
   * What waits gets its block. The next one is the first of the next epoch, and stakes have what they earned in the
   * last one.
   */
  endEpoch(): void {
    this.mine();
    const { epoch } = this;
    this.#slot = (epoch + 1) * slotsPerEpoch - 1;
    this.mine();
    const stakes = this.#runtime.accountsOf(stakeProgram);
    const before = stakes.map(({ address }) => this.#runtime.account(address));
    for (const account of this.rewards.pay(stakes, { epoch, effectiveSlot: this.#slot })) {
      this.setAccount(account);
    }
    this.#changes.emit(this.#noteChanges(before));
  }

  /** It does so for a while after each epoch, and lets nobody change a stake meanwhile. */
  get isPayingRewards(): boolean {
    return this.#runtime.isPayingRewards;
  }

  set isPayingRewards(isPaying: boolean) {
    this.#runtime.isPayingRewards = isPaying;
  }

  /** By its name in the app. */
  validator(name: string): Validator {
    const found = this.validators.find((validator) => validator.name === name);
    if (!found) {
      throw new Error(`There is no validator ${name}`);
    }
    return found;
  }

  /** A stranger's payment. Gives its signature. */
  pay(address: string, lamports: bigint): string {
    return this.send([
      getTransferSolInstruction({
        source: this.stranger,
        destination: address as Address,
        amount: lamports,
      }),
    ]);
  }

  /** New tokens for a wallet, whose account for them is opened if need be. Gives the signature. */
  async mint(mint: string, address: string, amount: bigint): Promise<string> {
    const owner = address as Address;
    const account = this.#runtime.account(mint as Address);
    if (!account.exists) {
      throw new Error(`There is no token ${mint}`);
    }
    const token = { mint: account.address, tokenProgram: account.programAddress };
    const [ata] = await findAssociatedTokenPda({ ...token, owner });
    const { tokenProgram: programAddress } = token;
    return this.send([
      getCreateAssociatedTokenIdempotentInstruction({ ...token, payer: this.stranger, ata, owner }),
      getMintToInstruction(
        { mint: token.mint, token: ata, mintAuthority: this.stranger, amount },
        { programAddress },
      ),
    ]);
  }

  /** With extensions it belongs to the newer program. */
  addToken(
    mint: string,
    { decimals, extensions = [] }: { readonly decimals: number; readonly extensions?: ExtensionArgs[] },
  ): void {
    const authority = this.stranger.address;
    const data = getMintEncoder().encode({
      mintAuthority: authority,
      freezeAuthority: authority,
      supply: 0n,
      decimals,
      isInitialized: true,
      extensions: extensions.length > 0 ? extensions : null,
    });
    const programAddress = extensions.length > 0 ? tokenPrograms.newer : tokenPrograms.older;
    this.#setData(mint, programAddress, new Uint8Array(data));
  }

  /** Puts a table there from which transactions can take addresses. */
  setLookupTable(address: string, addresses: readonly string[]): void {
    this.#setData(address, lookupTableProgram, writeLookupTable(addresses as readonly Address[]));
  }

  /** Puts any account at any address. */
  setAccount(account: EncodedAccount): void {
    this.#runtime.setAccount(account);
  }

  /** A stranger's transaction, which is there at once. Gives its signature. */
  send(instructions: readonly Instruction[]): string {
    const message = setTransactionMessageFeePayer(
      this.stranger.address,
      createTransactionMessage({ version: 'legacy' }),
    );
    const { messageBytes } = compileTransaction(
      appendTransactionMessageInstructions(
        instructions,
        setTransactionMessageLifetimeUsingBlockhash(
          { blockhash: this.blockhashAt(this.#slot), lastValidBlockHeight: 0n },
          message,
        ),
      ),
    );
    const signature = ed25519.sign(new Uint8Array(messageBytes), this.#strangersKey) as SignatureBytes;
    const wire = wireTransactionOf({ messageBytes, signatures: { [this.stranger.address]: signature } });
    this.submit(wire);
    this.mine();
    const landed = this.#landed.get(wire.signature);
    if (!landed || landed.error) {
      throw new Error(`The chain refuses it: ${JSON.stringify(landed?.error)}\n${landed?.logs.join('\n')}`);
    }
    return wire.signature;
  }

  /** It waits for the next block. */
  submit(wire: WireTransaction): void {
    if (!this.#landed.has(wire.signature)) {
      this.#waiting.set(wire.signature, wire);
    }
  }

  simulate(wire: WireTransaction, options: { readonly checksSignatures: boolean }): TransactionRun {
    return this.#runtime.simulate(wire, options);
  }

  landed(signature: string): LandedTransaction | null {
    return this.#landed.get(signature) ?? null;
  }

  /** Up to this slot, newest first. */
  transactionsAt(slot: number): readonly LandedTransaction[] {
    return [...this.#landed.values()].filter((landed) => landed.slot <= slot).reverse();
  }

  balanceOf(address: string): bigint {
    return lamportsOf(this.#runtime.account(address as Address));
  }

  /** The oldest first, with tokens for accounts of the address. */
  received(address: string): ReceivedPayment[] {
    return [...this.#landed.values()].flatMap(({ after, before, slot, wire }) =>
      after.flatMap((account, index) => {
        const earlier = before[index] ?? account;
        const token = readTokenAccount(account);
        const isToken = token?.owner === address;
        const amount = isToken
          ? token.amount - (readTokenAccount(earlier)?.amount ?? 0n)
          : lamportsOf(account) - lamportsOf(earlier);
        return amount > 0n && (isToken || account.address === address)
          ? {
              txId: wire.signature,
              contract: isToken ? token.mint : null,
              amount,
              confirmations: this.#slot - slot + 1,
            }
          : [];
      }),
    );
  }

  accountAt(address: Address, slot: number): MaybeEncodedAccount {
    const next = this.#earlier.get(address)?.find((change) => change.slot > slot);
    return next?.account ?? this.#runtime.account(address);
  }

  accountsAt(program: Address, slot: number): readonly EncodedAccount[] {
    const accounts = this.#runtime.accountsOf(program).map(({ address }) => this.accountAt(address, slot));
    return accounts.filter((account) => account.exists);
  }

  blockhashAt(slot: number): Blockhash {
    return (this.#blockhashes[slot - firstSlot - 1] ?? systemProgram) as Blockhash;
  }

  /** Whether transactions with this blockhash may land in the block after this slot. */
  knowsBlockhash(blockhash: string, slot: number): boolean {
    const end = Math.max(slot - firstSlot, 0);
    return this.#blockhashes.slice(Math.max(end - blockhashLifetime, 0), end).includes(blockhash);
  }

  rentFor(dataLength: number): bigint {
    return this.#runtime.rentFor(dataLength);
  }

  #setData(address: string, programAddress: Address, data: Uint8Array): void {
    const account = accountWith(address as Address, this.rentFor(data.length));
    this.setAccount({ ...account, programAddress, data, space: BigInt(data.length) });
  }

  #land(wire: WireTransaction, time: number, changed: Set<Address>): void {
    const run = this.#runtime.execute(wire);
    const fee = feeOf(run);
    if (fee === 0n) {
      return; // Who can't pay for a place in the block doesn't get one.
    }
    const slot = this.#slot;
    this.#landed.set(wire.signature, { ...run, wire, slot, time, fee });
    for (const address of this.#noteChanges(run.before)) {
      changed.add(address);
    }
  }

  /** Remembers what accounts were before this slot. Gives those that are different now. */
  #noteChanges(before: readonly MaybeEncodedAccount[]): ReadonlySet<Address> {
    const changed = before.filter((account) => !isSame(account, this.#runtime.account(account.address)));
    for (const account of changed) {
      const earlier = this.#earlier.get(account.address) ?? [];
      earlier.push({ slot: this.#slot, account });
      this.#earlier.set(account.address, earlier);
    }
    return new Set(changed.map(({ address }) => address));
  }

  #addVoteAccounts(): void {
    for (const { vote } of this.validators) {
      this.#setData(vote, voteProgram, new Uint8Array(voteAccountLength));
    }
    this.send(this.validators.map(({ vote }) => initializeVoteAccount(vote as Address, this.stranger)));
  }
}

function isSame(before: MaybeEncodedAccount, after: MaybeEncodedAccount | undefined): boolean {
  if (!before.exists || !after?.exists) {
    return before.exists === after?.exists;
  }
  return (
    before.lamports === after.lamports &&
    before.programAddress === after.programAddress &&
    Buffer.compare(before.data as Uint8Array, after.data as Uint8Array) === 0
  );
}

function accountWith(address: Address, lamports: bigint): EncodedAccount {
  return {
    address,
    lamports: lamports as EncodedAccount['lamports'],
    programAddress: systemProgram,
    data: new Uint8Array(),
    space: 0n,
    executable: false,
  };
}
