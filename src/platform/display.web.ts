// A server that draws no window has none of this.
const query = new URLSearchParams(globalThis.location?.search);
const panes = query.get('panes');

export const display = {
  launchSize: { width: globalThis.innerWidth ?? 0, height: globalThis.innerHeight ?? 0 },
  /** `?panes=0` and `?panes=1` in the address decide for tests. */
  wantsPanes: panes === null ? undefined : panes === '1',
};
