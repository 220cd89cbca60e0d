/** On other pages browsers offer neither encryption nor a place for the shop's data. */
export const isSecureAddress = globalThis.isSecureContext !== false;
