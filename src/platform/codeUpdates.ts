interface CodeUpdate {
  label: string;
}

/** Updates of the scripts that come without the store. None is ever running without such a service. */
export const codeUpdates = {
  running: async (): Promise<CodeUpdate | null> => null,
};
