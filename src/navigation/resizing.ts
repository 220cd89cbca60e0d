/** For tests: what this gives tells views that they have another size, and no others. */
export function resizing() {
  let tell = (_entries: { target: HTMLElement }[]) => {};
  window.ResizeObserver = class {
    constructor(callback: typeof tell) {
      tell = callback;
    }
    observe() {}
    unobserve() {}
  } as never;
  return (...views: HTMLElement[]) => tell(views.map((target) => ({ target })));
}
