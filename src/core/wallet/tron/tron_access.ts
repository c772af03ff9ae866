/*
 * Fixes the generic account access to Tron's account and RPC client.
 */
import type { AccountAccess } from '../accounts/account_access';
import type { TronAccount } from './tron_account';
import type { TronRpc } from './tron_rpc_client';

export type TronAccess = AccountAccess<TronAccount, TronRpc>;
