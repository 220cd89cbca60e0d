import type { StackNavigationOptions } from '@react-navigation/stack';
import type { ComponentType } from 'react';
import { UnavailableScreen } from './UnavailableScreen';
import { WaitingComponent } from './WaitingComponent';

// biome-ignore lint/suspicious/noExplicitAny: each screen has parameters of its own
type Screen = ComponentType<any>;

interface RouteOptions {
  navigationOptions?: StackNavigationOptions;
  /** Lies over the screen beneath, which stays in sight. */
  isModal?: boolean;
}

interface TableEntry<Name extends string> extends RouteOptions {
  /**
   * Imports the module that exports the screen, under the route's name or as its default. A route
   * without it opens a page which says by name that the screen isn't available.
   */
  load?: () => Promise<{ [name in Name]: Screen } | { default: Screen }>;
}

export interface RouteEntry extends RouteOptions {
  screen: Screen;
}

export type RouteTable = Record<string, RouteEntry>;

/** The screens of the whole application by route name. The shell fills it from the areas' tables. */
export const routeRegistry: RouteTable = {};

/**
 * The route table of one area, with one line for each screen:
 *
 *     NoteListScreen: { load: () => import('./notes/NoteListScreen') },
 */
export function defineRoutes<T extends { [Name in keyof T]: TableEntry<Name & string> }>(
  table: T,
): RouteTable {
  const entries = Object.entries<TableEntry<string>>(table);
  return Object.fromEntries(
    entries.map(([name, { load, ...options }]) => [
      name,
      {
        ...options,
        screen: load ? WaitingComponent(() => loadScreen(name, load)) : UnavailableScreen,
      },
    ]),
  );
}

async function loadScreen(name: string, load: () => Promise<object>) {
  const module = (await load()) as Record<string, Screen>;
  return module[name] ?? module.default;
}
