const OF_A_HOUSE =
  /^https?:\/\/(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.|169\.254\.|[\w-]+\.local\b)/;

/** Whether an address leads nowhere on the phone of somebody who isn't in the shop's own network. */
export const opensInShopOnly = (address = '') => OF_A_HOUSE.test(address);
