import { NavigationContext } from '@react-navigation/native';
import { type ComponentProps, useContext } from 'react';
import { NavigationHeader } from './NavigationHeader';

/** The bar at the top of a screen; without `navigation` it belongs to the screen around it. */
export function NavigationHeaderWithRoute(props: ComponentProps<typeof NavigationHeader>) {
  const surrounding = useContext(NavigationContext);
  return <NavigationHeader {...props} navigation={props.navigation ?? surrounding} />;
}
