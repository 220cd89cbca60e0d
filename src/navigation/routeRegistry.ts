import type { StackNavigationOptions } from '@react-navigation/stack';
import type { Screen } from './ScreenProps';
import { UnavailableScreen } from './UnavailableScreen';
import { WaitingComponent } from './WaitingComponent';

/** How a page stands on a wide screen, where two of them are in sight. */
export type RouteRole =
  | 'home_root'
  | 'business_list'
  | 'business_detail'
  | 'plain_editor'
  | 'bill_editor'
  | 'bill_picker'
  | 'settlement'
  | 'success'
  | 'native_fullscreen';

interface RouteOptions {
  /** Without one the route opens over the page that opened it. */
  role?: RouteRole;
  navigationOptions?: StackNavigationOptions;
  /** Lies over the screen beneath, which stays in sight. */
  isModal?: boolean;
  /**
   * Where the route belongs if not to the shop's business: `start` stands beside the business side
   * (launch, choice of industry), `login` holds the ways to log in, `drawer` the side menu, `tab`
   * the pages of the home screen, `rail` what stands beside the pages of a wide window.
   */
  place?: 'start' | 'login' | 'drawer' | 'tab' | 'rail';
}

interface TableEntry<Name extends string> extends RouteOptions {
  /** For the few screens that a start may show at once. */
  screen?: Screen;
  /**
   * Imports the module that exports the screen, under the route's name or as its default. A route
   * without either opens a page which says by name that the screen isn't available.
   */
  load?: () => Promise<{ [name in Name]: Screen } | { default: Screen }>;
}

export interface RouteEntry extends RouteOptions {
  screen: Screen;
}

export type RouteTable = Record<string, RouteEntry>;

/** The screens of the whole application by route name. The shell fills it from the areas' tables. */
export const routeRegistry: RouteTable = {};

/** Whether there is a page behind the name: what leads there by several steps asks before the first. */
export const hasRoute = (name: string) =>
  (routeRegistry[name]?.screen ?? UnavailableScreen) !== UnavailableScreen;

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
 *    pickers, forms, filters and sheets get none.
 * 2. It draws `NavigationHeaderWithRoute` and `DuoContentSafeAreaView`, and takes sizes from
 *    `useLayout()`, never from the window.
 * 3. Where something typed can be lost, it calls `useUnsavedWork`.
 * 4. Where something is done for the page after a wait, `useDuoNewbieActivity().valid()` says whether
 *    the page still stands where it stood, in the same login and shop.
 *
 * All else is as on a phone: `navigate`, `goBack`, `isFocused()`, "focus" and "blur" do the right
 * thing on either side.
 */
export function defineRoutes<T extends { [Name in keyof T]: TableEntry<Name & string> }>(
  table: T,
): RouteTable {
  const entries = Object.entries<TableEntry<string>>(table);
  return Object.fromEntries(
    entries.map(([name, { load, ...options }]) => {
      const screen = load ? waiting(name, load, options.isModal) : UnavailableScreen;
      return [name, { screen, ...options }];
    }),
  );
}

function waiting(name: string, load: () => Promise<object>, isModal?: boolean) {
  return WaitingComponent(async () => {
    const module = (await load()) as Record<string, Screen>;
    return module[name] ?? module.default;
  }, isModal);
}

/** The registered screens of one place; without a place those of the shop's business. */
export function routesOf(place?: RouteOptions['place']): [string, RouteEntry][] {
  return Object.entries(routeRegistry).filter(([, entry]) => entry.place === place);
}
