import { type KeyboardTypeOptions, Platform } from 'react-native';

/** The keyboard for amounts. The one that browsers call numeric has nothing but digits on a phone. */
export const amountKeyboard: KeyboardTypeOptions =
  Platform.OS === 'web' ? 'decimal-pad' : 'numeric';

/** The keyboard for numbers that may have a minus sign, which some phones keep off their number pad. */
export const numberKeyboard: KeyboardTypeOptions =
  Platform.OS === 'ios' ? 'numbers-and-punctuation' : amountKeyboard;

/** Whether one gets from it to the letters. */
export const numbersLeadToLetters = numberKeyboard === 'numbers-and-punctuation';

const NUMBER_KEYBOARDS = ['numeric', 'number-pad', 'decimal-pad', 'numbers-and-punctuation'];

export const isNumberKeyboard = (keyboard = 'default') => NUMBER_KEYBOARDS.includes(keyboard);
