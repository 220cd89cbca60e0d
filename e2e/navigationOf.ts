import type { JSHandle, Page } from '@playwright/test';

export interface Navigation {
  navigate(route: string, params?: object): void;
  goBack(): void;
  dispatch(action: { type: 'POP_TO_TOP' }): void;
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
    const buttons = [...document.querySelectorAll('[role=button]')].filter((one) =>
      one.checkVisibility(),
    );
    for (const one of buttons.reverse()) {
      const key = Object.keys(one).find((name) => name.startsWith('__reactFiber$')) ?? '';
      let fiber = (one as unknown as Record<string, Fiber | undefined>)[key];
      while (fiber && !fiber.memoizedProps?.navigation?.getState) fiber = fiber.return;
      // A dialog lies beside the pages.
      if (fiber?.memoizedProps?.navigation) return fiber.memoizedProps.navigation;
    }
    throw new Error('No page is open');
  });

/** The way between all pages that lie on home, whichever is on top. */
export const pagesOf = async (page: Page) =>
  (await navigationOf(page)).evaluateHandle((navigation) => {
    let pages = navigation;
    while (!pages.getState().routeNames.includes('IndexTabScreen')) {
      pages = pages.getParent() as typeof pages;
    }
    return pages;
  });
