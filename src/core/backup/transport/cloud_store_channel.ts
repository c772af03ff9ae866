/** Answers for the user's cloud account. */
export const cloudStoreChannel = 'doz.iredarezavovi.ziv/cloud_store';
