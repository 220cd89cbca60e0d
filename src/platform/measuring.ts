/** Phones measure views while they lay them out. */
export {};
