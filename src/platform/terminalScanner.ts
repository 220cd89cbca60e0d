/** No iPhone is a handheld terminal with a scanner of its own. */
export const terminalScanner = {
  subscribe: (_listener: (code: string, isFromField?: boolean) => void) => () => undefined,
};
