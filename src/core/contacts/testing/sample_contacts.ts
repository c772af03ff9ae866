/*
 * Provides contacts for tests: a fixed address for each coin, and a builder that fills in what the
 * caller leaves out.
 */
import type { CoinName, CoinType } from '../../coins/coin_type';
import { Contact } from '../contact';

export const sampleAddresses: Record<CoinName, string> = {
  zano: 'ZxBvJDuQjMG9R2j4WnYUhBYNrwZPwuyXrC7FHdVmWqaESgowDvgfWtiXeNGu8Px9B24pkmjsA39fzSSiEQG1ekB225ZnrMTBp',
  monero: '44AFFq5kSiGBoZ4NMDwYtN18obc8AemS33DsVyhBWjNjwJAKnh3fZ1bg4Et8CDJzHtW8pJ5jXW9zVpFKYZ3bBRw9NHrvcw2',
  bitcoin: 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4',
  ethereum: '0x52908400098527886E0F7030069857D2E4169EE7',
  zcash:
    'u1l8xunezsvhq8fgzfl7404m450nwnd76zshscn6nfys7vyz2ywyh4cc5daaq0c7q2su5lqfh23sp7fkf3kt27ve5948mzpfdvckzaect2jtte308mkwlycj2u0eac077wu70vqcetkxf',
  tron: 'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8',
  bitcoinCash: 'bitcoincash:qr6m7j9njldwwzlg9v7v53unlr4jkmx6eylep8ekg2',
  solana: 'So11111111111111111111111111111111111111112',
};

/**
 * `given` is spread last and wins over the defaults, but the address follows the `coin` argument,
 * not `given.coin`. The default id is the same each time, so two samples in one book need ids of
 * their own: `refuseTwin` takes equal ids for the same contact.
 */
export function sampleContact(coin: CoinType, given: Partial<Contact> = {}): Contact {
  return new Contact({
    id: 'c_0123456789abcdef',
    name: 'Alice',
    address: sampleAddresses[coin.name],
    alias: '',
    createdAt: 1_700_000_000_000,
    updatedAt: 1_700_000_000_000,
    coin,
    ...given,
  });
}
