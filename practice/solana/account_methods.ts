/*
 * Answers questions about accounts out of a SolanaView. Each method takes its params apart by
 * position, and most then ask the view for accounts and let describeAccount put them into the
 * encoding that the options name. Searches begin with all accounts of one program and narrow them
 * down here.
 */
import { type Address, type EncodedAccount, getBase58Encoder } from '@solana/kit';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { RpcError, type RpcMethods } from '../servers/json_rpc';
import { describeAccount, readTokenAccount } from './describe_account';
import { listIn, optionsIn, textsIn } from './rpc_params';
import type { SolanaView } from './solana_view';

const mostAccounts = 100;

/** What the chain's accounts hold. */
export function accountMethods(view: SolanaView): RpcMethods {
  // view.account is handed on as a bare function, so it has to work without its "this".
  const describe = (address: Address, options: unknown) =>
    describeAccount(view.account(address), options, view.account);
  return {
    getAccountInfo(params) {
      const [address, options] = listIn(params);
      return view.inContext(describe(address as Address, options));
    },
    getBalance(params) {
      const account = view.account(listIn(params)[0] as Address);
      // An address without an account has a balance of 0 and is no error.
      return view.inContext(account.exists ? account.lamports : 0);
    },
    getMinimumBalanceForRentExemption: (params) => view.rentFor(Number(listIn(params)[0])),
    getMultipleAccounts(params) {
      const [list, options] = listIn(params);
      const addresses = textsIn<Address>(list);
      // Counted before any account is read: 100 addresses pass, 101 are refused as a whole.
      if (addresses.length > mostAccounts) {
        throw new RpcError(-32602, `Too many inputs provided; max ${mostAccounts}`);
      }
      return view.inContext(addresses.map((address) => describe(address, options)));
    },
    getProgramAccounts(params) {
      const [program, options] = listIn(params);
      const { filters = [] } = optionsIn(options);
      // Without filters the list is empty, "every" holds, and the program's accounts all come
      // back.
      return view
        .accountsOf(program as Address)
        .filter((account) => listIn(filters).every((filter) => passes(account, optionsIn(filter))))
        .map(({ address }) => ({ pubkey: address, account: describe(address, options) }));
    },
    getTokenAccountsByOwner(params) {
      const [owner, filter, options] = listIn(params);
      const { programId } = optionsIn(filter);
      if (typeof programId !== 'string') {
        throw new RpcError(-32602, 'This node finds token accounts by their program only');
      }
      // Mints and uninitialized accounts read as null here, so their missing owner matches no
      // address.
      const accounts = view
        .accountsOf(programId as Address)
        .filter((account) => readTokenAccount(account)?.owner === owner);
      return view.inContext(
        accounts.map(({ address }) => ({ pubkey: address, account: describe(address, options) })),
      );
    },
  };
}

/** One filter of a search: by the length of the account's data, or by a part of them. */
function passes({ data, space }: EncodedAccount, { dataSize, memcmp }: JsonObject): boolean {
  // Where both are given, dataSize decides alone and memcmp isn't looked at.
  if (dataSize !== undefined) {
    return space === BigInt(Number(dataSize));
  }
  if (!isJsonObject(memcmp)) {
    throw new RpcError(-32602, 'Invalid params: unknown filter');
  }
  const offset = Number(memcmp.offset);
  const wanted = getBase58Encoder().encode(String(memcmp.bytes));
  // Offset 32 with 32 wanted bytes compares data[32] to data[63], where a token account has its
  // owner. Past the end of the data there is undefined, which equals no byte, so an account that
  // is too short doesn't pass.
  return wanted.every((byte, index) => data[offset + index] === byte);
}
