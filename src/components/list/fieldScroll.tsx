import type { ScrollViewProps } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../form/keyboardOffset';

/** `renderScrollComponent` of a list whose rows have fields: the one that is typed into stays in sight. */
export const fieldScroll = (props: ScrollViewProps) => (
  <KeyboardAwareScrollView {...props} bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET} />
);
