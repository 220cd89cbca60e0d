/*
 * Puts a bar with one button above the iOS keyboard; pressing the button dismisses the keyboard.
 * The props' type comes from the plain variant, which renders nothing, so both take the same
 * props; as a type-only import it is gone at run time.
 */
import type { ComponentProps } from 'react';
import { InputAccessoryView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import type { KeyboardDoneBar as Bar } from './KeyboardDoneBar';
import { keyboard } from './keyboard';

export function KeyboardDoneBar(props: ComponentProps<typeof Bar>) {
  // Shown while a text input whose `inputAccessoryViewID` equals this `nativeID` has the focus.
  return (
    <InputAccessoryView nativeID={props.id} backgroundColor={props.backgroundColor}>
      <View style={styles.bar}>
        <TouchableOpacity
          style={[styles.button, { backgroundColor: props.buttonColor }]}
          accessibilityRole="button"
          onPress={keyboard.dismiss}
        >
          <Text style={{ color: props.titleColor }}>{props.title}</Text>
        </TouchableOpacity>
      </View>
    </InputAccessoryView>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingHorizontal: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: '#bbb',
  },
  button: { height: 30, paddingHorizontal: 16, borderRadius: 15, justifyContent: 'center' },
});
