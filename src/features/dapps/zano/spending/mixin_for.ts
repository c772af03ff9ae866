import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import type { ZanoCompanionOps } from '#/core/wallet/wallet_capabilities';

const usualMixin = 15;

/** What the engine says of its wallet, wherever it writes that. */
export function walletFlag(info: JsonObject, name: string): boolean {
  const inner = isJsonObject(info.wi) && Object.hasOwn(info.wi, name) ? info.wi : info;
  return inner[name] === true;
}

/** Auditable wallets hide nothing. */
export async function mixinFor(wallet: ZanoCompanionOps): Promise<number> {
  try {
    return walletFlag(await wallet.getWalletInfoRaw(), 'is_auditable') ? 0 : usualMixin;
  } catch (error) {
    AppLogger.w(`Companion could not read the wallet's kind: ${error}`);
    return usualMixin;
  }
}
