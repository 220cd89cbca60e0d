const OWN_PATH = /^\/(action|parsing)\//;

/** In a browser the path of the page says the same as a phone's link, and always opens a page anew. */
export const appLinks = {
  async initial(): Promise<string | null> {
    const { href, pathname } = globalThis.location;
    if (!OWN_PATH.test(pathname)) return null;
    appLinks.forgetInitial();
    return href;
  },

  /** A reload must not open it once more. */
  forgetInitial: () => history.replaceState(history.state, '', '/'),

  subscribe:
    (_listener: (url: string) => void): (() => void) =>
    () =>
      undefined,
};
