/** The browser's fields for numbers, into which a scanner must not type its codes. */
export const numberFields = new WeakSet<object>();
