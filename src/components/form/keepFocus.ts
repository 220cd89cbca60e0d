/** Browsers take the focus from a field when something else is pressed; spread into a view to prevent it. */
export const keepFocus = {
  onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
} as object;
