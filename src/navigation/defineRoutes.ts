import type { RouteOptions, RouteTable } from './routeRegistry';
import type { Screen } from './ScreenProps';
import { WaitingComponent } from './WaitingComponent';

/**
 * `load` imports the module that exports the screen, under the route's name or as its default. The few
 * screens that a start may show at once are given as they are.
 */
type TableEntry<Name extends string> = RouteOptions &
  ({ screen: Screen } | { load: () => Promise<{ [name in Name]: Screen } | { default: Screen }> });

/**
 * The route table of one area, with one line for each screen:
 *
 *     NoteListScreen: { role: 'business_list', load: () => import('./notes/NoteListScreen') },
 *
 * On a wide screen two pages stand side by side. A screen joins in like this:
 *
 * 1. It gets a `role` if users want to see it beside the page it came from, or beside what it opens:
 *    `business_list`, `business_detail` or `plain_editor`; the pages of a bill `bill_editor`,
 *    `bill_picker`, `settlement` and `success`; camera and pictures `native_fullscreen`. Other
 *    pickers, forms, filters and sheets get none, nor does what is done to the rows that are ticked on
 *    the page before: beside it others could be ticked.
 *    What takes the place of a page by `replace` has a role if that one has: it would cover what the
 *    page was opened from.
 * 2. It draws a `Page` with `NavigationHeaderWithRoute` and `DuoContentSafeAreaView`, and takes sizes
 *    from `useLayout()`, never from the window.
 * 3. Where something typed can be lost, it calls `useUnsavedWork`.
 * 4. Where something is done for the page after a wait, `useDuoNewbieActivity().valid()` says whether
 *    the page still stands where it stood, in the same login and shop.
 *
 * A route's name travels in links, messages and usage figures, so it keeps the spelling that others
 * know; a screen with a better one is handed over as `default`.
 *
 * All else is as on a phone: `navigate`, `goBack`, `isFocused()`, "focus" and "blur" do the right
 * thing on either side.
 */
export function defineRoutes<T extends { [Name in keyof T]: TableEntry<Name & string> }>(
  table: T,
): RouteTable {
  const entries = Object.entries<TableEntry<string>>(table);
  return Object.fromEntries(
    entries.map(([name, entry]) => {
      if (!('load' in entry)) return [name, entry];
      const { load, ...options } = entry;
      return [name, { ...options, screen: waiting(name, load, options.isModal) }];
    }),
  );
}

function waiting(name: string, load: () => Promise<object>, isModal?: boolean) {
  return WaitingComponent(async () => {
    const module = (await load()) as Record<string, Screen>;
    return module[name] ?? module.default;
  }, isModal);
}
