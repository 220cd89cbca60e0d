import type { JSHandle, Page } from '@playwright/test';

export interface Navigation {
  navigate(route: string, params?: object): void;
  goBack(): void;
  reset(state: object): void;
  getParent(): Navigation | undefined;
  getState(): { routeNames: string[]; routes: object[] };
}

/** The way from the page on top to any other: each element knows its page, by React's own tree. */
export const navigationOf = (page: Page): Promise<JSHandle<Navigation>> =>
  page.evaluateHandle(() => {
    interface Fiber {
      return?: Fiber;
      memoizedProps?: { navigation?: Navigation };
    }
    const buttons = [...document.querySelectorAll('[role=button]')];
    const last = buttons.findLast((one) => one.checkVisibility()) as unknown as Record<
      string,
      Fiber
    >;
    const key = Object.keys(last).find((one) => one.startsWith('__reactFiber$')) ?? '';
    let fiber: Fiber | undefined = last[key];
    while (fiber && !fiber.memoizedProps?.navigation?.getState) fiber = fiber.return;
    return fiber?.memoizedProps?.navigation as Navigation;
  });
