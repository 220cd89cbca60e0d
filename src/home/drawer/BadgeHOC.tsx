import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

interface Props {
  badgeHidden?: boolean;
  style?: StyleProp<ViewStyle>;
  badgeStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Puts a small dot on what it holds: something there is new. */
export function BadgeHOC({ badgeHidden, style, badgeStyle, children }: Props) {
  return (
    <View style={style}>
      {children}
      {!badgeHidden && <View style={[styles.badge, badgeStyle]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: 2,
    right: 2,
    width: 5,
    height: 5,
    borderWidth: 0,
    borderRadius: 2.5,
    borderColor: 'transparent',
    backgroundColor: 'red',
  },
});
