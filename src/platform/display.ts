import { Dimensions } from 'react-native';

const { width, height } = Dimensions.get('window');

/** How large the window is, and what may change about it. */
export const display = {
  /** The window's size at the start. */
  launchSize: { width, height },
  /** For tests: whether to show panes, whatever the size. */
  wantsPanes: undefined as boolean | undefined,
};
