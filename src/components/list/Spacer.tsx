import { StyleSheet, View } from 'react-native';

/** Takes what room is left in a row or column, and so moves what follows to its end. */
export const Spacer = () => <View style={styles.spacer} />;

const styles = StyleSheet.create({ spacer: { flex: 1 } });
