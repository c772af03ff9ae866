import type { AccountAccess } from '../accounts/account_access';
import type { EvmAccount } from './evm_account';
import type { EvmRpc } from './evm_rpc_client';

export type EvmAccess = AccountAccess<EvmAccount, EvmRpc>;
