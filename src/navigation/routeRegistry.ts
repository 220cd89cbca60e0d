import type { StackNavigationOptions } from '@react-navigation/stack';
import type { Screen } from './ScreenProps';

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

export interface RouteOptions {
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

export interface RouteEntry extends RouteOptions {
  screen: Screen;
}

export type RouteTable = Record<string, RouteEntry>;

/** The screens of the whole application by route name. The shell fills it from the areas' tables. */
export const routeRegistry: RouteTable = {};

/** Whether this version has the page that a server or a code names. */
export const hasRoute = (name: string) => name in routeRegistry;

/** The registered screens of one place; without a place those of the shop's business. */
export function routesOf(place?: RouteOptions['place']): [string, RouteEntry][] {
  return Object.entries(routeRegistry).filter(([, entry]) => entry.place === place);
}
