import type { Page } from '@playwright/test';

interface Navigation {
  navigate: (to: string) => void;
  dispatch: (action: { type: string }) => void;
  getState: () => { routeNames: string[] };
  getParent: () => Navigation | undefined;
}

/** Takes a step from the page on top, and gives the names of all that can be opened there. */
const step = (page: Page, type: 'NAVIGATE' | 'POP_TO_TOP' | 'GO_BACK' | '', route = '') =>
  page.evaluate(
    ([action, to]) => {
      interface Fiber {
        return?: Fiber;
        memoizedProps?: { navigation?: Navigation };
      }
      const buttons = [...document.querySelectorAll('[role=button]')].filter((one) =>
        one.checkVisibility(),
      );
      for (const one of buttons.reverse()) {
        // Each element knows the screen that it stands on, by React's own tree.
        const key = Object.keys(one).find((name) => name.startsWith('__reactFiber$')) ?? '';
        let fiber = (one as unknown as Record<string, Fiber | undefined>)[key];
        while (fiber && !fiber.memoizedProps?.navigation?.navigate) fiber = fiber.return;
        let navigation = fiber?.memoizedProps?.navigation;
        // A dialog lies beside the screens.
        if (!navigation) continue;
        if (action === 'NAVIGATE') navigation.navigate(to);
        else if (action) navigation.dispatch({ type: action });
        const names: string[] = [];
        for (; navigation; navigation = navigation.getParent())
          names.push(...navigation.getState().routeNames);
        return names;
      }
      return [];
    },
    [type, route] as const,
  );

export const openRoute = (page: Page, name: string) => step(page, 'NAVIGATE', name);
export const goBack = (page: Page) => step(page, 'GO_BACK');
export const closeRoutes = (page: Page) => step(page, 'POP_TO_TOP');
export const routeNames = (page: Page) => step(page, '');
