/*
 * Sections for the user's nodes, tokens and asset visibility, each a codec with its field names
 * and a check that runs on one record's fields.
 */
import { SectionCodec } from './section_codec';

export const customNodesSection = new SectionCodec('custom_nodes', {
  fields: ['coin', 'label', 'address', 'scheme'],
  check(node) {
    const coin = node.requireString('coin');
    node.requireString('label', { allowEmpty: true });
    const address = node.requireString('address');
    if (address.includes('://')) {
      node.refuse('address must be bare host:port; use scheme');
    }
    node.requireString('scheme');
    if (node.id !== `${coin}|${address}`) {
      node.refuse('record id must be <coin>|<address>');
    }
  },
});

export const userTokensSection = new SectionCodec('user_tokens', {
  fields: ['chain', 'network', 'ticker', 'name', 'decimals', 'contract'],
  check(token) {
    token.requireString('chain');
    token.requireString('network');
    token.requireString('ticker');
    token.requireString('name', { allowEmpty: true });
    token.requireInt('decimals');
    token.requireString('contract');
  },
});

export const assetVisibilitySection = new SectionCodec('asset_visibility', {
  fields: ['state'],
  // Which asset is meant has to come from the record id.
  check: (asset) => asset.requireOneOf('state', ['enabled', 'disabled']),
});
