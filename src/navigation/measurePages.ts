/** For tests: everything has the size of a small page, so that lists know what to draw. */
export function measurePages() {
  window.ResizeObserver = class {
    constructor(private readonly tell: (entries: unknown[]) => void) {}
    observe(target: Element) {
      queueMicrotask(() => this.tell([{ target }]));
    }
    unobserve() {}
    disconnect() {}
  } as never;
  for (const side of ['offsetWidth', 'offsetHeight']) {
    Object.defineProperty(HTMLElement.prototype, side, { value: 390, configurable: true });
  }
}
