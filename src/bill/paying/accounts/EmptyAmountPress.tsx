import type { RefObject } from 'react';
import { Pressable, StyleSheet, type TextInput } from 'react-native';

type Field = RefObject<TextInput | null>;

export async function typeOver(field: Field) {
  // It is the amount that the field has got just now.
  await undefined;
  field.current?.focus();
}

interface Props {
  field: Field;
  /** Puts there what is due. */
  onPress: () => void;
}

/** Lies over the field of an empty amount: a tap brings one, which may be typed over. */
export function EmptyAmountPress({ field, onPress }: Props) {
  function press() {
    onPress();
    typeOver(field);
  }

  return <Pressable aria-hidden style={StyleSheet.absoluteFill} onPress={press} />;
}
