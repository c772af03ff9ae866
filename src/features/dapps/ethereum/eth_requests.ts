import type { EvmPendingTransaction } from '#/core/wallet/evm/evm_pending_transaction';
import { DappApprovalRequest, type DappRequester } from '../frame/dapp_approval_request';
import type { ProviderPrompter } from '../frame/provider_bridge';
import type { DappTokenRequest } from '../frame/provider_requests';
import type { ReadableMessage } from '../frame/readable_message';
import type { TokenIntent } from '../tokens/token_intent';
import type { EthTxIntent } from './decode_eth_calldata';
import type { EthTypedData, EthTypedDataSummary } from './eth_typed_data';
import type { SiweFields } from './parse_siwe_message';
import type { ReadSignature } from './read_signature';
import type { NamedToken } from './tokens_named_in';

export interface PersonalMessage {
  readonly kind: 'personalSign';
  readonly message: ReadableMessage;
  /** Not null: by signing it people sign in. */
  readonly siwe: SiweFields | null;
  /** They would sign in to another site than the one that asks. */
  readonly siweDomainMismatch: boolean;
  /** It is as long as a hash. Markets and shared accounts take one that was signed as a message for an order. */
  readonly mayBeHash?: boolean;
  /** It can be the hash of an order, and the account may run a program that takes such a signature for its owner's word. */
  readonly mayOrderAccount?: boolean;
}

export interface StructuredData extends Pick<ReadSignature, 'end' | 'isShared'> {
  readonly kind: 'typedData';
  readonly data: Pick<EthTypedData, 'prettyJson'>;
  readonly summary: EthTypedDataSummary;
  /** Which tokens whoever gets the signature can take. */
  readonly orders: readonly TokenIntent[];
  /** By which ether leaves an account that the person shares. */
  readonly etherCall?: EthTxIntent | null;
  /** What a market pays for them at least. Null: the wallet can't vouch for it. Left out: they aren't for sale. */
  readonly price?: EthTxIntent | null;
  /** They may not be all that it gives away. */
  readonly isUnseen?: boolean;
  /** Where nobody can read it: tokens that it may be about. */
  readonly named?: readonly NamedToken[];
  /** The person has approved about the same before. */
  readonly isRepeated?: boolean;
}

/** A site wants something signed that isn't a transaction. */
export class EthSignApproval extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly subject: PersonalMessage | StructuredData,
  ) {
    super(requester);
  }
}

export interface ReviewedEthTransaction {
  /** Signed already, so it leaves as it stands there or not at all. */
  readonly staged: Pick<EvmPendingTransaction, 'amount' | 'fee' | 'maxFee'>;
  readonly intent: EthTxIntent;
  /** In hexadecimal; "0x" for none. */
  readonly data: string;
  /** The account runs a program, which takes this call for the owner's word on everything in there. */
  readonly callsOwnProgram?: boolean;
  /** What the person has in a contract whose call nobody can read. */
  readonly held?: TokenIntent | null;
  /** There is no contract that would take the call. Pages for other networks ask for that. */
  readonly callsNobody?: boolean;
  /** The person has approved about the same before. */
  readonly isRepeated?: boolean;
}

export class EthTransactionApproval extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly transaction: ReviewedEthTransaction,
  ) {
    super(requester);
  }
}

export interface EthPrompter extends ProviderPrompter {
  askToSign(request: EthSignApproval): Promise<boolean | null>;
  askToSend(request: EthTransactionApproval): Promise<boolean | null>;
  askToAddToken(request: DappTokenRequest): Promise<boolean | null>;
}
