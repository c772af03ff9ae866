/** True once the upgrade is done, so that later starts needn't load it. */
export const duressUpgradeKey = 'duress_upgrade_v1';
