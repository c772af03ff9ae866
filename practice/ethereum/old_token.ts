/** Where web pages look for one. */
export const oldToken = '0x1000000000000000000000000000000000000002';

/** Takes every call and answers 1. Tokens of the first years don't look at what newer ones refuse. */
export const oldTokenCode = '0x600160005260206000f3';
