/*
 * Lays centred white text over the lower part of its parent, in a band that starts 150 above the
 * bottom edge, and lets touches through to whatever lies beneath it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';

/** Says in the scanner what can be scanned. */
export function ScanFooter({ text }: { text: string }) {
  return (
    <View style={styles.footer} pointerEvents="none">
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  footer: {
    position: 'absolute',
    bottom: 150,
    width: '100%',
    height: 100,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
  },
  text: {
    fontSize: ScreenScale.fontSize(14),
    lineHeight: 20,
    textAlign: 'center',
    color: '#FFFFFF',
  },
});
