/*
 * Turns the registered routes and the modal hosts into the screen elements of a stack, each
 * component passing through `prepare` first. On the way it hands all their names to
 * `navigationRef`. A route marked `isModal` is presented as a transparent modal even if its own
 * options say otherwise.
 */
import type { ComponentType } from 'react';
import { modalHosts } from './modalHosts';
import { navigationRef } from './navigationRef';
import { routesOf } from './routeRegistry';
import type { Screen } from './ScreenProps';

interface ScreenSlot {
  name: string;
  component: Screen;
  options?: object;
}

/** All screens of the shop's business. `prepare` fits them into the stack that draws them. */
export function mainScreens(
  Slot: ComponentType<ScreenSlot>,
  prepare: (screen: Screen) => Screen = (screen) => screen,
) {
  const routes = routesOf();
  // Replaces the list of an earlier call; `safeNavigate` opens nothing whose name is missing here.
  navigationRef.setAllRoutes([...routes.map(([name]) => name), ...Object.keys(modalHosts)]);
  return [
    ...routes.map(([name, { screen, navigationOptions, isModal }]) => (
      <Slot
        key={name}
        name={name}
        component={prepare(screen)}
        options={{ ...navigationOptions, ...(isModal && { presentation: 'transparentModal' }) }}
      />
    )),
    ...Object.entries(modalHosts).map(([name, { screen, options }]) => (
      <Slot key={name} name={name} component={prepare(screen)} options={options} />
    )),
  ];
}
