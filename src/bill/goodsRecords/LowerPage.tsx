import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Props extends Pick<ScreenProps, 'navigation'> {
  children: ReactNode;
}

/** Lets a page stand over the lower part of the one it came from; a tap above closes it. */
export function LowerPage({ navigation, children }: Props) {
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={() => navigation.goBack()} />
      <View style={styles.content}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', backgroundColor: '#00000044' },
  rest: { flex: 1, alignSelf: 'stretch' },
  content: { width: '100%', maxWidth: 640 },
});
