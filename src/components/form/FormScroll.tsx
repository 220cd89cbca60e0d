import type { ComponentProps } from 'react';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from './keyboardOffset';

/** Scrolls a form: the field that is typed into stays in sight, and buttons work while it is. */
export const FormScroll = (props: ComponentProps<typeof KeyboardAwareScrollView>) => (
  <KeyboardAwareScrollView
    bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
    keyboardShouldPersistTaps="handled"
    {...props}
  />
);
