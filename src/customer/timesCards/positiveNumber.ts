/** A whole number above 0, written as people write it. */
export const POSITIVE = /^[1-9]\d*$/;
