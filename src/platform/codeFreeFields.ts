/** The browser's fields into which a scanner must not type its codes. */
export const codeFreeFields = new WeakSet<object>();

/** As the `ref` of a text field on a bill: what is scanned while one types there is for the bill. */
export function leaveCodesToBill(field: object | null) {
  if (field) codeFreeFields.add(field);
}
