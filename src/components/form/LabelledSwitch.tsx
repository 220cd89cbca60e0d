import type { ReactNode } from 'react';
import { Pressable, type StyleProp, type SwitchProps, type ViewStyle } from 'react-native';
import { Switch } from './Switch';

interface Props extends Omit<SwitchProps, 'style'> {
  /** Of the words. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A switch behind the words that say what it does: a press on them moves it, too. */
export function LabelledSwitch({ children, style, ...props }: Props) {
  return (
    <>
      <Pressable
        // The switch says it all to who can't see the row.
        accessible={false}
        tabIndex={-1}
        disabled={props.disabled}
        style={style}
        onPress={() => props.onValueChange?.(!props.value)}
      >
        {children}
      </Pressable>
      <Switch {...props} />
    </>
  );
}
