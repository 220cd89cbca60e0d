import { StyleSheet, Text } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';

/** How many messages wait, over the corner of their icon. */
export function UnreadNumber({ num = 0 }: { num?: number }) {
  if (!num) return null;
  return <Text style={styles.number}>{num > 99 ? '99+' : num}</Text>;
}

const styles = StyleSheet.create({
  number: {
    position: 'absolute',
    top: -5,
    right: -10,
    minWidth: 16,
    paddingHorizontal: 4,
    borderRadius: 8,
    overflow: 'hidden',
    color: '#cb361f',
    backgroundColor: '#FFFFFF',
    fontSize: ScreenScale.fontSize(10),
    lineHeight: ScreenScale.fontSize(16),
    textAlign: 'center',
  },
});
