/** Phones have no such key. */
export {};
