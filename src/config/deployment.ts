/**
 * Addresses that the app uses when ".env" names no others. Those of our own services are not public yet:
 * a name under ".invalid" never resolves, so nothing is sent to a stranger and the feature behind it
 * reports "not reachable" until a setting names the real one.
 */
export const apiEndpoint = 'https://api.rivevir-ovuvor.invalid';
export const dollarTokenEndpoint = 'https://api.dollar.rivevir-ovuvor.invalid';
