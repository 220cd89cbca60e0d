import { Dimensions } from 'react-native';
import { List, type ListProps } from './List';

interface Props extends Omit<ListProps, 'mode' | 'sections'> {
  /** The expected height of a row: how many rows the first drawing needs follows from it. */
  estimatedItemSize?: number;
  duoNativeCatalog?: boolean;
}

/** The list for long content, also for grids of pictures. */
export function RefreshableList({ estimatedItemSize = 80, duoNativeCatalog, ...props }: Props) {
  const rowsOnScreen = Math.ceil(Dimensions.get('window').height / estimatedItemSize);
  // The platform list can't change its number of columns while it lives.
  return <List key={props.numColumns} initialNumToRender={rowsOnScreen} {...props} />;
}
