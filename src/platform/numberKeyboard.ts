import { type KeyboardTypeOptions, Platform } from 'react-native';

/** The keyboard for numbers that may have a minus sign, which some phones keep off their number pad. */
export const numberKeyboard: KeyboardTypeOptions =
  Platform.OS === 'ios' ? 'numbers-and-punctuation' : 'numeric';

const NUMBER_KEYBOARDS = ['numeric', 'number-pad', 'decimal-pad', 'numbers-and-punctuation'];

export const isNumberKeyboard = (keyboard = 'default') => NUMBER_KEYBOARDS.includes(keyboard);
