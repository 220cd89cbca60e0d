const OF_THIS_COMPUTER = /^https?:\/\/(localhost|127\.0\.0\.1)[:/]/;

/** Whether an address leads nowhere on a customer's phone: the shop's server is open to this computer alone. */
export const opensHereOnly = (address = '') => OF_THIS_COMPUTER.test(address);
