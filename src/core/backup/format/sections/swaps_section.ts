/*
 * Holds the rules for the record of a swap. The wallet and the two amounts may be missing or null,
 * while the other fields must be there, some of them possibly empty. The record id isn't compared
 * with any field.
 */
import { swapOrderStatuses } from '../../../swaps/swap_order_status';
import { SectionCodec } from './section_codec';

const routes = ['native', 'cross'];

export const swapsSection = new SectionCodec('swaps', {
  fields: [
    'wallet',
    'route',
    'providerId',
    'fromKey',
    'toKey',
    'orderId',
    'status',
    'createdAtMs',
    'updatedAtMs',
    'amountFrom',
    'amountTo',
    'depositAddress',
    'depositExtraId',
  ],
  check(swap) {
    // Only null and a missing wallet skip the check: '' is refused as no fingerprint.
    if (swap.has('wallet')) {
      swap.requireFingerprint();
    }
    swap.requireOneOf('route', routes);
    swap.requireString('providerId', { allowEmpty: true });
    swap.requireString('fromKey');
    swap.requireString('toKey');
    swap.requireString('orderId');
    swap.requireOneOf('status', swapOrderStatuses);
    swap.requireInt('createdAtMs');
    swap.requireInt('updatedAtMs');
    for (const amount of ['amountFrom', 'amountTo']) {
      // The amounts stay strings, so they can be larger than a number holds exactly.
      if (swap.has(amount)) {
        swap.requireBigIntString(amount);
      }
    }
    swap.requireString('depositAddress', { allowEmpty: true });
    swap.requireString('depositExtraId', { allowEmpty: true });
  },
});
